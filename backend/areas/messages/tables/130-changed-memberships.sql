alter table ov_conversation_members add column changed_at timestamptz not null default now();
