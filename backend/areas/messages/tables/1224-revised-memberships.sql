-- When something of the conversation was last deleted or edited.
alter table ov_conversation_members add column revised_at timestamptz;
