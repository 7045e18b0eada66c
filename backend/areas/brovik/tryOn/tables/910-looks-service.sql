-- How the service that makes looks is run, and what a person pays who has a contract. Only the server writes here.
create table production_hardening (
  id text primary key references tryon_services (key),
  service text not null,
  enabled boolean not null default true,
  safe_mode boolean not null default true,
  require_image_input boolean not null default true,
  require_billing_check boolean not null default true,
  audit_trail_enabled boolean not null default true,
  last_health_check_at timestamptz not null default now(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table enterprise_pricing (
  id text primary key,
  uid text not null,
  tier text not null default 'standard',
  render_price numeric(14, 2) not null,
  monthly_credits integer not null default 0,
  volume_discount numeric not null default 0,
  contract_account boolean not null default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table commander_monitoring (
  id text primary key references tryon_services (key),
  module text not null default 'brovik_manager',
  service text not null,
  enabled boolean not null default true,
  monitoring_channel text not null default 'command_center',
  status text not null default 'online',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
