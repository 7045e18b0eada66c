-- Settings of the whole platform, such as its currency and taxes in the row "finance". Columns in
-- camel case have the names that the app uses.
create table orvanta_global_settings (
  id text primary key,
  currency text,
  "vatEnabled" boolean,
  "vatPercent" text,
  "vanticEnabled" boolean,
  "vanticPercent" text,
  "vanticBasis" text,
  "vanticPayer" text,
  "orvantaServiceChargeEnabled" boolean,
  "orvantaServiceChargePercent" text,
  source text,
  "updatedBy" text,
  "updatedAt" bigint,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);
