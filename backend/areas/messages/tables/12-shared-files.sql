-- Anyone reads the files of these buckets who knows their address, so nobody gets to know the
-- addresses of other people's files here.
insert into storage.buckets (id, public) values ('chat-media', true), ('avatars', true);

alter table storage.objects add column owner_id uuid;
alter table storage.objects alter column owner_id set default session_user_id();
