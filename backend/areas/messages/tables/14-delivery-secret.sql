-- Proves that a push with this message has reached a phone, which may have no session just then.
create table ov_delivery_secret (secret bytea not null default gen_random_bytes(32));

insert into ov_delivery_secret default values;
