-- These were searched from end to end.
create index ov_biography_invitations_claim on ov_biography_invitations (claim_id);
create index ov_group_invitations_group on ov_group_invitations (conversation_id);
create index brovik_following_businesses_follower on brovik_following_businesses (follower_uid);
create index brovik_market_agreements_listing on brovik_market_agreements (listing_id);
create index brovik_market_agreements_invoice on brovik_market_agreements (pi_id);
