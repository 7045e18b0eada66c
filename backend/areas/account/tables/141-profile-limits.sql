-- Other people's phones load a profile whole.
alter table ov_users add constraint "short texts" check (
  length(concat(phone, email, role, status, referral_code, referred_by, metadata)) <= 20000
);
