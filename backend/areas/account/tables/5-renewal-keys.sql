-- The keys by which phones renew their session without a new sign-in.
create table ov_renewal_keys (
  id uuid primary key default gen_random_uuid(),
  -- The newest session of the phone. Unique: nobody binds somebody's session to a second key.
  session_id uuid not null unique references ov_sessions (id) on delete cascade,
  public_key text not null,
  -- Of the secret that the next renewal has to present.
  token_hash bytea not null,
  -- The last renewal. A phone that missed the answer asks again and gets the same one, which is
  -- made from this secret and the presented one: neither is enough by itself.
  answer_secret bytea not null default gen_random_bytes(32),
  answered_request uuid,
  answered_token_hash bytea,
  used_nonces text[] not null default '{}'
);
