create policy "people see their own credit" on tryon_credit_accounts
  for select using (uid = (select caller_uid()));

alter publication supabase_realtime add table tryon_credit_accounts;

create function book_revenue(
  person text, category text, amount numeric, currency text, source_type text, reference text,
  status text, metadata jsonb
) returns void
language sql as $$
  insert into orvanta_revenue_ledger (
    uid, category, amount, currency, source_type, source_reference, status, metadata
  ) values (person, category, amount, currency, source_type, reference, status, metadata)
$$;

create function tryon_balance(person text) returns integer
language plpgsql as $$
begin
  insert into tryon_credit_accounts (id, uid) values (person, person) on conflict do nothing;
  if found then
    insert into tryon_credit_events (uid, type, previous_balance, new_balance)
    values (person, 'account_created', 0, 0);
    perform book_revenue(
      person, 'tryon_credit', 0, 'TRYON_CREDIT', 'tryon_credit_account_created', person, 'created', '{}'
    );
  end if;
  return (select balance from tryon_credit_accounts where id = person);
end
$$;

-- Adds credits or takes them away. False if there aren't enough.
create function change_tryon_credits(person text, change integer, event text, details jsonb)
returns boolean
language plpgsql as $$
declare
  now_left integer;
begin
  perform tryon_balance(person);
  update tryon_credit_accounts
  set balance = balance + change,
    last_consumed_at = case event when 'credit_consumed' then now() else last_consumed_at end,
    last_refund_at = case event when 'credit_refund' then now() else last_refund_at end,
    updated_at = now()
  where id = person and balance + change >= 0
  returning balance into now_left;
  if now_left is null then
    return false;
  end if;
  insert into tryon_credit_events (uid, type, previous_balance, new_balance, details)
  values (person, event, now_left - change, now_left, details);
  return true;
end
$$;

create view usage_analytics as
select services.key as id, services.key as service,
  count(looks.id)::integer as total_jobs,
  count(*) filter (where looks.status = 'completed')::integer as completed_jobs,
  count(*) filter (where looks.status = 'failed')::integer as failed_jobs,
  coalesce(sum(credits_used) filter (where looks.status = 'completed'), 0)::integer
    as total_credits_consumed,
  coalesce(sum(amount * credits_used) filter (where looks.status = 'completed'), 0)
    as total_revenue_tracked
from tryon_services services left join tamsel_render_jobs looks on looks.service = services.key
group by services.key;

create view ai_queue_governance as
select services.key as id, services.key as service, true as enabled, 3 as max_concurrent_jobs,
  'ready' as queue_status,
  count(*) filter (where looks.status = 'queued')::integer as pending_jobs,
  count(*) filter (where looks.status = 'analysing')::integer as active_jobs
from tryon_services services left join tamsel_render_jobs looks on looks.service = services.key
group by services.key;

-- Each opening of a workspace shows that the service is in use.
create function note_looks_service(person text) returns void
language sql as $$
  insert into production_hardening (id, service) select key, key from tryon_services
  on conflict (id) do update set last_health_check_at = now(), updated_at = now()
  where production_hardening.last_health_check_at < now() - interval '1 minute';
  insert into commander_monitoring (id, service) select key, key from tryon_services
  on conflict do nothing;
  insert into enterprise_pricing (id, uid, render_price)
  select person, person, total_amount from tryon_services where key = 'tamsel2m'
  on conflict do nothing
$$;

create function tryon_open_account() returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me text := require_own_id(session_user_id());
begin
  perform note_looks_service(me);
  return jsonb_build_object('balance', tryon_balance(me));
end
$$;
