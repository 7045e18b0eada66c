-- Pays for a look with a credit, if there is one. People who were shown no price pay nothing.
create function tryon_begin_look(p_id uuid, p_prompt text, p_price numeric) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me text := require_own_id(session_user_id());
  offered tryon_services;
  look tamsel_render_jobs;
begin
  select * into strict offered from tryon_services where key = 'tamsel2m';
  insert into tamsel_render_jobs (id, uid, service, prompt, amount, currency)
  values (
    p_id, me, offered.key, left(trim(p_prompt), 2000),
    case when offered.billable and offered.total_amount >= 1 and p_price >= 1
      then offered.total_amount else 0 end,
    offered.currency
  )
  returning * into look;
  if look.amount > 0 and change_tryon_credits(
    me, -1, 'credit_consumed', jsonb_build_object(
      'service', offered.key, 'look', p_id, 'creditsUsed', 1,
      'equivalentAmount', look.amount, 'equivalentCurrency', look.currency
    )
  ) then
    look.credits_used := 1;
    update tamsel_render_jobs set credits_used = 1 where id = p_id;
    perform book_revenue(
      me, 'tryon_credit', look.amount, look.currency, 'tryon_credit_consumed', p_id::text, 'consumed',
      jsonb_build_object('service', offered.key, 'creditsUsed', 1)
    );
  end if;
  -- What nobody has paid for is no revenue.
  perform book_revenue(
    me, 'tamsel_render', look.amount * look.credits_used, look.currency, 'render_job_created',
    p_id::text, 'queued', jsonb_build_object('service', offered.key)
  );
  return jsonb_build_object(
    'status', case
      when look.amount = 0 then 'free'
      when look.credits_used = 1 then 'paid_by_tryon_credit'
      else 'funding_required'
    end,
    'amount', look.amount,
    'currency', look.currency,
    'balance', tryon_balance(me)
  );
end
$$;

-- The renderer has made the picture. Only what was paid for is settled.
create function complete_look(
  look_id uuid, person text, picture text, analysis text, instruction text
) returns void
language plpgsql as $$
declare
  look tamsel_render_jobs;
  settlement bigint;
  escrow bigint;
begin
  update tamsel_render_jobs
  set status = 'completed', generated_image = picture, render_completed_at = now(),
    analysis_text = left(analysis, 10000), render_instruction = left(instruction, 10000)
  where id = look_id and uid = person and status in ('queued', 'analysing')
  returning * into look;
  if look.credits_used is distinct from 1 then
    return;
  end if;
  insert into cofra_settlements (uid, render_job_id, service, amount, currency)
  values (person, look_id, look.service, look.amount, look.currency)
  returning id into settlement;
  insert into cofra_escrow (uid, render_job_id, settlement_id, service, amount, currency)
  values (person, look_id, settlement, look.service, look.amount, look.currency)
  returning id into escrow;
  perform book_revenue(
    person, 'cofra_settlement', look.amount, look.currency, 'cofra_settlement_created',
    settlement::text, 'pending', jsonb_build_object('renderJobId', look_id)
  );
  perform book_revenue(
    person, 'escrow', look.amount, look.currency, 'escrow_created', escrow::text, 'held',
    jsonb_build_object('renderJobId', look_id, 'settlementId', settlement)
  );
end
$$;

-- For a phone that has got no picture. A look that has failed gives its credit back, once; one that was
-- finished after all returns its picture.
create function tryon_end_look(p_id uuid, p_error text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me text := require_own_id(session_user_id());
  look tamsel_render_jobs;
begin
  update tamsel_render_jobs
  set status = 'failed', error = left(p_error, 500), failed_at = now()
  where id = p_id and uid = me and status in ('queued', 'analysing')
  returning * into look;
  if look.credits_used = 1 then
    perform change_tryon_credits(
      me, 1, 'credit_refund', jsonb_build_object('reason', 'render_failure', 'look', p_id)
    );
    perform book_revenue(
      me, 'tryon_credit_refund', 0, 'TRYON_CREDIT', 'credit_refund', p_id::text, 'refunded',
      '{"reason": "render_failure", "creditsRefunded": 1}'
    );
  end if;
  return jsonb_build_object(
    'picture', (select generated_image from tamsel_render_jobs where id = p_id and uid = me)
  );
end
$$;

-- The words and pictures go with the account. What was paid for stays accountable.
create function forget_looks() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update tamsel_render_jobs
  set prompt = '', generated_image = null, analysis_text = null, render_instruction = null
  where uid = old.id::text;
  delete from tryon_credit_accounts where id = old.id::text;
  return old;
end
$$;

create trigger forget_looks before delete on ov_users
  for each row execute function forget_looks();

create policy "people keep the pictures of their looks" on storage.objects
  for all using (
    bucket_id = 'brovik-looks'
    and owner_id = (select session_user_id())
    and split_part(name, '/', 1) = (select caller_uid())
  );
