-- Pictures and videos of finished works. Only the media service writes here, which knows the limits.
insert into storage.buckets (id, public) values ('brovik-catalog', true);
