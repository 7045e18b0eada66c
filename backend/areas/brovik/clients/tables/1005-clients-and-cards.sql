-- For new numbers, and when somebody leaves.
create index brovik_contacts_client on brovik_contacts (uid) where uid is not null;

-- For pushes about a card.
create index brovik_business_handshakes_card on brovik_business_handshakes (card_id) where card_id is not null;
