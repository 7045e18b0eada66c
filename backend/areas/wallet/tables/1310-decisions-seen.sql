-- What the staff had looked at when they decided: the profile's `updated_at` then. It is only compared, never kept.
alter table wallet_verification_profiles add "decidedAfter" timestamptz;
