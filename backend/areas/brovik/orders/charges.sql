-- A part of an amount. The client has seen what the business wrote, so that stays if only rounding is
-- between the two: where a total was typed in, its parts can't all be exact.
create function charged(amount numeric, percent numeric, written numeric) returns numeric
language sql immutable as $$
  select case
    when abs(round(written, 2) - amount * percent / 100) < 0.02 then round(greatest(written, 0), 2)
    else coalesce(round(amount * percent / 100, 2), 0)
  end
$$;

-- What the client pays, by the version of the policy that the order was made under.
create function with_charges(job brovik_orders) returns brovik_orders
language plpgsql stable security definer set search_path = public as $$
declare
  policy jsonb := coalesce(
    brovik_policy_of(as_number(job.policy_snapshot ->> 'policyVersion')::int),
    (select to_jsonb(today) from brovik_policies today where id = 'default')
  );
  sale brovik_market_agreements;
begin
  select * into sale from brovik_market_agreements where id = job.payload ->> 'marketAgreementId';
  if sale.id is not null then
    -- Both sides have agreed on these.
    job.subtotal := sale.agreed_garment_amount;
    job.fabric_cost := 0;
    job.vat_pct := sale.vat_percent;
    job.vat_amount := sale.vat_amount;
    job.orvanta_service_charge_enabled := true;
    job.orvanta_service_charge_pct := sale.vantic_percent;
    job.orvanta_service_charge_amount := sale.vantic_amount;
    job.fgc_amount := 0;
  else
    job.subtotal := round(greatest(job.subtotal, 0), 2);
    job.fabric_cost := round(greatest(job.fabric_cost, 0), 2);
    -- Who asked for the job in Orvanta is charged for it, whatever the business enters.
    job.orvanta_service_charge_enabled := job.job_request_id is not null
      or coalesce(job.transaction_origin, '') = 'orvanta_client';
    job.orvanta_service_charge_pct := case when job.orvanta_service_charge_enabled
      then (policy ->> 'vantic_percent')::numeric else 0 end;
    job.orvanta_service_charge_amount :=
      charged(job.subtotal, job.orvanta_service_charge_pct, job.orvanta_service_charge_amount);
    job.vat_pct := case when job.apply_vat or job.vat_enabled_for_transaction then coalesce(
      as_number(job.policy_snapshot ->> 'vatPercent'),
      (select as_number("vatPercent") from orvanta_global_settings where id = 'finance'), 0
    ) else 0 end;
    job.vat_amount := charged(job.subtotal, job.vat_pct, job.vat_amount);
    -- Fabric that the client brings costs nothing.
    job.fgc_enabled := job.orvanta_service_charge_enabled and job.fabric_cost > 0
      and (policy -> 'fgc_enabled')::boolean;
    job.fgc_percent := case when job.fgc_enabled then (policy ->> 'fgc_percent')::numeric else 0 end;
    job.fgc_amount := charged(job.fabric_cost, job.fgc_percent, job.fgc_amount);
  end if;
  job.gross_amount := job.subtotal + job.fabric_cost + job.vat_amount;
  job.total_amount := coalesce(
    sale.total_amount, job.gross_amount + job.orvanta_service_charge_amount + job.fgc_amount
  );
  return job;
end
$$;
