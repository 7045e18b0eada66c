-- What many people leave in a year, around one person who has the same in every database. Expects the
-- number of the others in `bench.people`, and her id and those of her chats' people in `bench.me`.
set session_replication_role = replica;

create temp table people as
select number, md5('person ' || number)::uuid as id
from generate_series(1, current_setting('bench.people')::int) number;
create unique index on people (number);
insert into people values (0, current_setting('bench.me')::uuid);
analyze people;

create function pg_temp.words(number int) returns text language sql immutable as $$
  select (array['Adaeze', 'Bola', 'Chidi', 'Damilola', 'Emeka', 'Folake', 'Gbenga', 'Hauwa', 'Ikenna', 'Jumoke'])[1 + number % 10]
    || ' ' || (array['Okafor', 'Adeyemi', 'Danjuma', 'Eze', 'Balogun', 'Nwosu', 'Bello'])[1 + number % 7]
    || ' ' || substr(md5(number::text), 1, 6)
$$;

insert into ov_users (id, phone, display_name)
select id, '+23480' || lpad(number::text, 8, '0'), pg_temp.words(number) from people where number > 0;

insert into ov_presence (user_id, status) select id, 'offline' from people;

insert into ov_sessions (token_hash, user_id, device_id, created_at, expires_at)
select sha256(convert_to(concat(id, ' ', turn), 'UTF8')), id, 'phone', now() - turn * interval '30 days',
  now() - turn * interval '30 days' + interval '30 days'
from people, generate_series(1, 4) turn where number > 0;

insert into ov_devices (user_id, device_id) select id, 'phone' from people on conflict do nothing;

insert into ov_device_keys (user_id, device_id, platform, public_encryption_key, algorithm)
select id, 'phone', 'android', encode(sha256(id::text::bytea), 'base64'), 'x25519-xsalsa20-poly1305' from people;

-- Who talks to whom: she to the first fifty, and each other person to the next three.
create temp table pairs as
select least(one.id, other.id) as low, greatest(one.id, other.id) as high,
  gen_random_uuid() as conversation, one.number = 0 as is_hers
from people one join people other
  on one.number = 0 and other.number between 1 and 50
    or one.number > 0 and other.number between one.number + 1 and one.number + 3;

insert into ov_relationships (low_user_id, high_user_id) select low, high from pairs;

insert into ov_conversations (id, conversation_key, last_message, last_message_at)
select conversation, low || '_' || high, 'New message', now() - random() * interval '300 days' from pairs;

insert into ov_conversation_members (conversation_id, user_id, changed_at)
select conversation, person, now() - interval '1 day'
from pairs cross join lateral (values (low), (high)) both_ (person);

insert into ov_conversation_keys (conversation_id, version) select conversation, 2 from pairs;

insert into ov_key_envelopes (
  conversation_id, version, recipient_device_key_id, encrypted_key, nonce, sender_public_key, fetched_at
)
select conversation, 2, key.id, repeat('k', 64), repeat('n', 32), 'sender', now()
from pairs join ov_device_keys key on key.user_id in (low, high);

insert into ov_messages (
  conversation_id, sender_user_id, receiver_user_id, client_message_id, encrypted_text, metadata,
  status, sent_at, created_at
)
select conversation, case turn % 2 when 0 then low else high end,
  case turn % 2 when 0 then high else low end, turn::text, 'OV2.' || repeat('x', 200),
  '{"key_version": 2}', 'read', sent, sent
from pairs cross join generate_series(1, 6) turn
cross join lateral (select now() - turn * interval '40 days' + random() * interval '1 day') times (sent);

insert into ov_calls (
  call_id, caller_user_id, receiver_user_id, caller_uid, from_uid, receiver_uid, to_uid, room_name,
  livekit_room, status, created_at
)
select conversation || '-' || turn, low, high, low, low, high, high, conversation || '-' || turn,
  conversation || '-' || turn, 'ended', now() - turn * interval '30 days'
from pairs, generate_series(1, 2) turn;

insert into ov_contact_requests (from_uid, to_uid, status) select low, high, 'accepted' from pairs;

-- Groups of thirty, with what their members have read.
create temp table groups as
select number / 30 as number, gen_random_uuid() as conversation from people where number % 30 = 0;

insert into ov_conversations (id, conversation_key, type, title)
select conversation, conversation, 'group', 'Group ' || number from groups;
insert into ov_group_profiles (conversation_id) select conversation from groups;
insert into ov_conversation_members (conversation_id, user_id, role)
select conversation, id, case when people.number % 30 = 0 then 'owner' else 'member' end
from groups join people on people.number / 30 = groups.number;
insert into ov_group_invitations (conversation_id, invited_user_id, inviter_user_id, status, expires_at)
select conversation, member.id, owner.id, 'accepted', now()
from groups join people owner on owner.number = groups.number * 30
join people member on member.number / 30 = groups.number and member.id <> owner.id;
insert into ov_conversation_keys (conversation_id, version) select conversation, 1 from groups;
insert into ov_messages (conversation_id, group_id, sender_user_id, client_message_id, encrypted_text, metadata)
select conversation, conversation, id, turn::text, 'OV2.' || repeat('x', 200), '{"key_version": 1}'
from groups join people on people.number = groups.number * 30, generate_series(1, 10) turn;
insert into ov_message_receipts (message_id, user_id, conversation_id, delivered_at, read_at)
select message.id, user_id, message.conversation_id, now(), now()
from ov_messages message join ov_conversation_members using (conversation_id)
where group_id is not null and user_id <> sender_user_id;

-- She has opened the app a thousand times.
insert into ov_usage_sessions (user_id, network, opened_at)
select id, '{}', now() - turn * interval '8 hours'
from people, generate_series(1, case number when 0 then 1000 else 10 end) turn;
insert into ov_usage_areas (usage_session_id, area)
select id, area from ov_usage_sessions, unnest(array['Home', 'Messages', 'Settings']) area;

-- Every third person sews, and has orders of the next two. The first of them sews for her.
insert into brovik_business_profiles (owner_uid, stable_shop_id, business_name, business_categories)
select id, 'SHOP-' || number, pg_temp.words(number) || ' Couture', '["Women", "Bridal"]'
from people where number % 3 = 1;

create temp table jobs as
select 'ORD-' || tailor.number || '-' || client.number || '-' || turn as id, tailor.id as tailor,
  client.id as client, gen_random_uuid() as receivable, turn
from people tailor join people client
  on client.number in (tailor.number + 1, tailor.number + 2) or tailor.number = 1 and client.number = 0
cross join generate_series(1, 3) turn
where tailor.number % 3 = 1;

insert into brovik_orders (
  id, order_id, serial_no, business_uid, tailor_uid, client_uid, customer_uid, client_name, title,
  status, total_amount, payload, created_at_ms, updated_at_ms
)
select id, id, id, tailor, tailor, client, client, 'Client', 'Gown', 'delivered', 50000,
  jsonb_build_object('notes', repeat('A gown for the wedding. ', 40)), 1, 1
from jobs;

insert into cofra_receivables (
  id, cofra_reference, invoice_id, status, financial_status, client_uid, tailor_uid, order_id, total, paid_amount
)
select receivable, 'REF-' || id, 'PI-' || id, 'paid_funds_governed', 'released', client, tailor, id, 50000, 50000 from jobs;

insert into cofra_brovik_releases (
  receivable_id, cofra_reference, tailor_uid, total_tailor_amount, initial_access_amount
)
select receivable, 'REF-' || id, tailor, 50000, 0 from jobs;

insert into cofra_wallets (user_id) select id from people;

insert into cofra_payout_requests (uid, amount, status, metadata)
select tailor, 1000, 'settled', jsonb_build_object('releaseId', release.id)
from jobs join cofra_brovik_releases release on receivable_id = receivable;

insert into cofra_movements (kind, subject)
select kind, receivable from jobs, unnest(array['pay', 'receipt']) kind;
insert into cofra_entries (movement_id, account, amount)
select movement.id, account, amount
from cofra_movements movement join jobs on receivable::text = subject
cross join lateral (
  values
    ('held:' || receivable, case kind when 'pay' then 5000000 else -5000000 end),
    ('wallet:' || case kind when 'pay' then client else tailor end, case kind when 'pay' then -5000000 else 5000000 end)
) change (account, amount);

insert into items (id, parent_id, owner_id, type, title)
select id || '-' || person, id, person, 'order', 'Order ready'
from jobs cross join lateral (values (tailor), (client)) sides (person);

insert into brovik_market_listings (id, seller_uid, business_name, title, garment_type, material, quantity, updated_at)
select 'MKT-' || number, id, pg_temp.words(number), 'Garment ' || pg_temp.words(number * 7), 'Gown', 'Ankara', 1,
  now() - number * interval '1 minute'
from people where number > 0 and number % 2 = 0;

-- With pictures, and a garment that was sold.
insert into storage.objects (bucket_id, name, owner_id)
select 'chat-media', concat_ws('/', 'brovik-market', seller_uid, id, turn || '.jpg'), seller_uid::uuid
from brovik_market_listings, generate_series(1, 5) turn;
insert into brovik_market_agreements (
  id, listing_id, seller_uid, buyer_uid, pi_id, payment_status, fulfilment_status
)
select replace(id, 'MKT', 'MAG'), id, seller_uid, current_setting('bench.me'), 'PI-' || id, 'paid', 'paid'
from brovik_market_listings;

-- She sews, too, and has sold the garments of fifty pictures in thousands of orders.
insert into storage.objects (bucket_id, name, owner_id)
select 'chat-media', concat_ws('/', 'brovik-market', id, 'MKT', turn || '.jpg'), id
from people, generate_series(1, 50) turn where number = 0;
insert into brovik_orders (id, business_uid, tailor_uid, client_name, title, status, payload, created_at_ms, updated_at_ms)
select 'SALE-' || turn, id, id, 'Client', 'Gown', 'delivered',
  jsonb_build_object(
    'notes', repeat('A gown for the wedding. ', 40),
    'photo', concat_ws('/', 'chat-media/brovik-market', id, 'MKT', turn % 50 + 1 || '.jpg')
  ), 1, 1
from people, generate_series(1, 5000) turn where number = 0;

insert into brovik_following_businesses (id, client_uid, follower_uid, business_uid)
select distinct client || tailor::text, client, client, tailor from jobs;

insert into commander_audit_events (id, "actorUid", "clientUid", title)
select id, tailor, client, 'Order delivered' from jobs;

-- What people say of their work, and who has confirmed it.
insert into ov_biography_claims (user_id, category, claim_type, statement, structured_data, content_key)
select id, 'profession', 'profession', 'Sews for ' || turn || ' years.', '{}', turn
from people, generate_series(1, 3) turn;
insert into ov_biography_invitations (claim_id, verifier_id, relationship_context, decision)
select claim.id, people.id, 'colleague', 'yes'
from ov_biography_claims claim join people on people.number between 1 and 3;

-- Businesses of the network, and deals with them.
insert into kelbo_businesses (id, owner_user_id, legal_name, category, description, verification_level)
select md5('business ' || number)::uuid, id, pg_temp.words(number) || ' Ltd', 'Trade', 'Sells fabrics', 'business-verified'
from people where number % 5 = 1;

insert into kelbo_enquiries (id, sender, from_user_id, to_business_id, purpose, subject, message)
select md5('enquiry ' || person.number)::uuid, 'personal:' || person.id, person.id,
  md5('business ' || person.number / 5 * 5 + 1)::uuid, 'general', 'Fabrics', 'Do you have lace?'
from people person where person.number / 5 * 5 + 1 <= current_setting('bench.people')::int;

insert into kelbo_quotations (enquiry_id, version, status, terms)
select id, 1, 'accepted', '{}' from kelbo_enquiries;
insert into kelbo_offers (enquiry_id, version, side, status, quote_version, terms, expires_at)
select id, 1, 'buyer', 'converted', 1, '{}', now() from kelbo_enquiries;
insert into kelbo_agreements (id, version, enquiry_id, offer_version, content_hash)
select id, 1, id, 1, 'hash' from kelbo_enquiries;
insert into kelbo_agreement_sides (agreement_id, agreement_version, side, witness_id)
select enquiry.id, 1, side, witness.id
from kelbo_enquiries enquiry
join people person on person.id = from_user_id
join people witness on witness.number = (person.number + 7) % (current_setting('bench.people')::int + 1),
unnest(array['buyer', 'provider']) side;

-- Measurements search without a pause.
create or replace function count_search(worth interval, person uuid default null) returns void language sql as 'select';

drop table people, pairs, groups, jobs;
set session_replication_role = origin;
vacuum analyze;
