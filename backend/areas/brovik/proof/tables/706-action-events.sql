-- What people should look at, such as an answer in a case.
create table brovik_action_events (
  id uuid primary key default gen_random_uuid(),
  recipient_uid text not null,
  event_type text not null,
  title text not null,
  message text not null,
  priority text not null default 'normal',
  transaction_type text,
  transaction_id text,
  customer_care_ticket_id uuid,
  case_reference text,
  deep_link_target text,
  created_at timestamptz not null default clock_timestamp(),
  read_at timestamptz,
  actioned_at timestamptz
);

create index brovik_action_events_recipient on brovik_action_events (recipient_uid, created_at desc);
