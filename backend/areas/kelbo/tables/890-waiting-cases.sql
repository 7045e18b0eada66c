-- What a business has to answer, among all that it ever has.
create index kelbo_enquiries_unanswered on kelbo_enquiries (to_business_id)
  where status <> 'responded';
create index kelbo_offers_of_buyers on kelbo_offers (expires_at)
  where side = 'buyer' and status in ('offered', 'countered');
