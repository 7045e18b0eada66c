-- Looks that people have kept from trying designs on.
create table brovik_tamsel_designs (
  id text primary key,
  owner_uid text not null,
  title text,
  status text,
  engine text,
  prompt text,
  generated_image text,
  payload jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_tamsel_designs_owner on brovik_tamsel_designs (owner_uid, updated_at desc);
