-- Says that something has changed for a person. Their open lists then load again.
create table kelbo_news (
  id bigint generated always as identity primary key,
  user_id uuid not null,
  created_at timestamptz not null default now()
);

-- What the two sides have agreed on. Without a currency for work that came of no contract.
alter table kelbo_work
  add column amount_minor bigint not null default 0,
  add column currency text not null default '';

update kelbo_work work
set amount_minor = (terms ->> 'amountMinor')::bigint, currency = terms ->> 'currency'
from kelbo_enquiries enquiry
join kelbo_agreements agreement on enquiry_id = enquiry.id and finalized_at is not null
join kelbo_offers offer on offer.enquiry_id = enquiry.id and offer.version = offer_version
where (buyer, provider, title) = (sender, 'business:' || to_business_id, subject)
  and description = terms ->> 'scope';

-- Whoever has quoted a price has read the enquiry.
update kelbo_enquiries set status = 'acknowledged'
where status = 'sent' and exists (select from kelbo_quotations where enquiry_id = kelbo_enquiries.id);

-- Whose turn it is, is now read from the newest steps of each case.
drop index kelbo_enquiries_unanswered;
drop index kelbo_offers_of_buyers;
