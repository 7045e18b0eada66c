-- For finding files that nobody uses. They come in the order of time, so a tiny index is enough.
create index objects_age on storage.objects using brin (created_at);
