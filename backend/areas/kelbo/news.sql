alter table kelbo_news enable row level security;

create policy "people hear of their own news" on kelbo_news
  for select using (user_id = (select session_user_id()));

alter publication supabase_realtime add table kelbo_news;

-- All who may have a record of this case open.
create function tell_of_kelbo_news(enquiry uuid) returns void
language sql security definer set search_path = public as $$
  insert into kelbo_news (user_id)
  select kelbo_owner_of(sender) from kelbo_enquiries
  where id = enquiry and kelbo_owner_of(sender) is not null
  union
  select owner_user_id from kelbo_enquiries
  join kelbo_businesses business on business.id = to_business_id
  where kelbo_enquiries.id = enquiry and owner_user_id is not null
  union
  select user_id from kelbo_enquiries
  join kelbo_representatives on business_id in (to_business_id, as_uuid(split_part(sender, ':', 2)))
  where kelbo_enquiries.id = enquiry and kelbo_representatives.status = 'active'
  union
  select side.witness_id from kelbo_agreements agreement
  join kelbo_agreement_sides side on (agreement_id, agreement_version) = (agreement.id, version)
  where enquiry_id = enquiry and side.witness_id is not null
$$;

create function tell_of_changed_case() returns trigger
language plpgsql as $$
begin
  perform tell_of_kelbo_news(coalesce(to_jsonb(new) ->> 'enquiry_id', to_jsonb(new) ->> 'id')::uuid);
  return null;
end
$$;

create function tell_of_changed_side() returns trigger
language plpgsql as $$
begin
  perform tell_of_kelbo_news(enquiry_id) from kelbo_agreements
  where (id, version) = (new.agreement_id, new.agreement_version);
  return null;
end
$$;

create trigger tell_of_changed_case after insert or update on kelbo_enquiries
  for each row execute function tell_of_changed_case();
create trigger tell_of_changed_case after insert on kelbo_responses
  for each row execute function tell_of_changed_case();
create trigger tell_of_changed_case after insert or update on kelbo_quotation_drafts
  for each row execute function tell_of_changed_case();
create trigger tell_of_changed_case after insert or update on kelbo_quotations
  for each row execute function tell_of_changed_case();
create trigger tell_of_changed_case after insert or update on kelbo_offers
  for each row execute function tell_of_changed_case();
create trigger tell_of_changed_case after insert or update on kelbo_agreements
  for each row execute function tell_of_changed_case();
create trigger tell_of_changed_side after update on kelbo_agreement_sides
  for each row execute function tell_of_changed_side();

-- What the office decides about a business, and who may act for it.
create function tell_of_changed_business() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  changed jsonb := to_jsonb(new);
begin
  insert into kelbo_news (user_id)
  select reader from (values
    ((changed ->> 'owner_user_id')::uuid),
    ((changed ->> 'user_id')::uuid),
    (kelbo_owner_of('business:' || (changed ->> 'business_id')))
  ) readers (reader)
  where reader is not null
  group by reader;
  return null;
end
$$;

create trigger tell_of_changed_business after insert or update on kelbo_businesses
  for each row execute function tell_of_changed_business();
create trigger tell_of_changed_business after insert or update on kelbo_representatives
  for each row execute function tell_of_changed_business();
-- Not each time that the owner's phone keeps what was typed.
create trigger tell_of_changed_business after update on kelbo_registrations
  for each row when (old.review_status is distinct from new.review_status)
  execute function tell_of_changed_business();
create trigger tell_of_changed_business after update on kelbo_policy_updates
  for each row when (old.status <> new.status) execute function tell_of_changed_business();
create trigger tell_of_new_rule after insert on kelbo_policy_updates
  for each row execute function tell_of_changed_business();

-- Who has a case with one of these parties, or acts for it.
create function tell_around_parties(parties text[]) returns void
language sql security definer set search_path = public as $$
  with closed as (select as_uuid(split_part(party, ':', 2)) as id from unnest(parties) party),
  received as (select to_business_id as id from kelbo_enquiries where sender = any (parties))
  insert into kelbo_news (user_id)
  select reader from (
    select kelbo_owner_of(sender) from kelbo_enquiries
    where to_business_id = any (array(select id from closed))
    union
    select owner_user_id from kelbo_businesses where id in (select id from received)
    union
    select user_id from kelbo_representatives
    where business_id in (select id from closed union all select id from received) and status = 'active'
  ) readers (reader)
  where reader is not null
$$;

-- With a suspended business nobody can go on, and with one that is open again they can.
create function tell_around_business() returns trigger
language plpgsql as $$
begin
  perform tell_around_parties(array['business:' || new.id]);
  return null;
end
$$;

create trigger tell_around_business after update on kelbo_businesses
  for each row
  when ((old.verification_level, old.decision) is distinct from (new.verification_level, new.decision))
  execute function tell_around_business();
