-- One call of one person by another. In a group call there is one for each member, and all share a room.
create table ov_calls (
  id uuid primary key default gen_random_uuid(),
  call_id text not null unique check (call_id <> ''),
  caller_user_id uuid not null references ov_users (id) on delete cascade,
  receiver_user_id uuid not null references ov_users (id) on delete cascade,
  -- Old versions of the app look for both people under these names.
  caller_uid uuid not null,
  from_uid uuid not null,
  receiver_uid uuid not null,
  to_uid uuid not null,
  from_name text not null default '',
  to_name text not null default '',
  call_type text not null default 'audio' check (call_type in ('audio', 'video')),
  is_video boolean not null default false,
  room_name text not null,
  livekit_room text not null,
  status text not null default 'dialing' check (status in (
    'dialing', 'ringing', 'connecting', 'connected', 'cancelled', 'declined', 'missed', 'ended'
  )),
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz not null default clock_timestamp(),
  expires_at timestamptz not null default clock_timestamp() + interval '45 seconds',
  started_at timestamptz not null default clock_timestamp(),
  ringing_at timestamptz,
  answered_at timestamptz,
  connected_at timestamptz,
  ended_at timestamptz,
  termination_reason text,
  terminated_by text check (terminated_by in ('caller', 'receiver', 'system')),
  metadata jsonb not null default '{}',
  check (caller_user_id <> receiver_user_id)
);

-- Two people have one call with each other at a time. Of two who call at once, the first wins.
create unique index ov_calls_live_pair on ov_calls (
  least(caller_user_id, receiver_user_id), greatest(caller_user_id, receiver_user_id)
) where status in ('dialing', 'ringing', 'connecting', 'connected');

create index ov_calls_room on ov_calls (room_name);
create index ov_calls_caller on ov_calls (from_uid, created_at desc);
create index ov_calls_receiver on ov_calls (to_uid, created_at desc);
