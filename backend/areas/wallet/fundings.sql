-- Takes over what the payment provider says of a payment, in kobo. It may say so several times, and a
-- success counts even after a failure or the end of the page.
create function complete_funding(funding_reference text, outcome text, received bigint) returns void
language plpgsql as $$
declare
  funding cofra_fundings;
begin
  select * into funding from cofra_fundings where reference = funding_reference for update;
  if funding.reference is null or funding.status in ('paid', outcome) then
    return;
  end if;
  if outcome = 'paid' then
    perform keep_accounts(array[funding.user_id::text]);
    perform move_money('fund', funding.reference, jsonb_build_object(
      'outside', -received, 'wallet:' || funding.user_id, received
    ));
    funding.amount := received;
  end if;
  update cofra_fundings set status = outcome, amount = funding.amount, updated_at = now()
  where reference = funding.reference;
end
$$;
