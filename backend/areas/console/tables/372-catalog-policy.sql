-- The rules for catalogue uploads. There is none until the staff has set it.
create table catalog_media_policy (
  id int primary key default 1 check (id = 1),
  policy jsonb not null,
  version int not null default 1
);
