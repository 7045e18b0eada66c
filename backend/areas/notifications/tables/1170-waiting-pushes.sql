-- What people are told, until the push service has taken it.
create table waiting_pushes (
  id bigint generated always as identity primary key,
  user_id uuid not null,
  data jsonb not null,
  is_urgent boolean not null default false,
  -- Whoever sends it puts this off, so that it is sent once, or again if it got lost.
  due_at timestamptz not null default now()
);

insert into waiting_pushes (user_id, data)
select user_id, jsonb_build_object('type', type, 'title', title, 'body', body)
from decision_notices order by id;

drop table decision_notices;
