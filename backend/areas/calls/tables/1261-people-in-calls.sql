-- When a phone of somebody was last heard of in the room of a call.
create table people_in_calls (
  user_id uuid not null references ov_users (id) on delete cascade,
  room_name text not null,
  seen_at timestamptz not null default now(),
  primary key (user_id, room_name)
);
