create function facts_of(due cofra_receivables, amount numeric) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'piId', due.invoice_id,
    'piNo', due.proforma_no,
    'orderId', due.order_id,
    'amount', in_words(kobo(amount)),
    'garment', coalesce((select garment_of(job) from brovik_orders job where id = due.order_id), due.title),
    'clientUid', due.client_uid,
    'clientName', client_named(due.client_uid, due.client_name),
    'businessUid', due.tailor_uid,
    'businessName', coalesce(nullif(due.tailor_name, ''), business_name_of(due.tailor_uid))
  )
$$;

create function tell_of_payment() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell(
    'cofra_payment_received',
    facts_of(due, new.amount) || jsonb_build_object('noticeId', 'NOT-CF-' || new.id)
  )
  from cofra_receivables due where id::text = new.receivable_id;
  return null;
end
$$;

create trigger tell_of_payment after insert on brovik_cofra_payments
  for each row execute function tell_of_payment();

create function tell_of_refund() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  facts jsonb := facts_of(new, new.refunded_amount - old.refunded_amount);
begin
  perform tell('cofra/refunded', facts);
  perform tell('cofra_payment_refunded', facts || jsonb_build_object(
    'noticeId', 'NOT-CF-REFUND-' || new.id || '-' || new.refund_count
  ));
  return null;
end
$$;

create trigger tell_of_refund after update on cofra_receivables
  for each row when (new.refunded_amount > old.refunded_amount) execute function tell_of_refund();

-- The early share, and the rest after the receipt.
create function tell_of_release() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('cofra_payment_released', facts_of(due, new.approved_wallet_amount - old.approved_wallet_amount))
  from cofra_receivables due where id = new.receivable_id;
  return null;
end
$$;

create trigger tell_of_release after update on cofra_brovik_releases
  for each row when (new.approved_wallet_amount > old.approved_wallet_amount)
  execute function tell_of_release();

-- What the office has decided on a withdrawal, or on an early share: "tell_of_release" says when that is paid.
create function tell_of_decision() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell(
    case when new.metadata ? 'releaseId' then 'cofra_early_share/' else 'cofra/withdrawal_' end || new.status,
    jsonb_build_object(
      'readerUid', new.uid,
      'withdrawalId', new.id,
      'releaseId', new.metadata -> 'releaseId',
      'amount', in_words(kobo(new.amount)),
      'reason', as_sentence(new.metadata ->> 'reviewNote')
    )
  );
  return null;
end
$$;

create trigger tell_of_decision after update on cofra_payout_requests
  for each row when (
    (new.status, new.metadata ->> 'reviewNote') is distinct from (old.status, old.metadata ->> 'reviewNote')
    and new.status in ('approved', 'held', 'rejected', 'settled')
    and not (new.status = 'settled' and new.metadata ? 'releaseId')
  ) execute function tell_of_decision();

create function tell_of_bank_account() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell(
    'cofra/account_' || case
      when new."commandCenterStatus" in ('approved', 'rejected') then new."commandCenterStatus" else 'held'
    end,
    jsonb_build_object(
      'readerUid', new.id,
      'accountId', new."latestAccountId",
      'bank', new."latestBankName",
      'reason', as_sentence(case new."commandCenterStatus"
        when 'rejected' then new."rejectionReason" else new."holdReason"
      end)
    )
  );
  return null;
end
$$;

-- Each decision has its time there, also one with the same outcome.
create trigger tell_of_bank_account after update on wallet_verification_profiles
  for each row when (new.updated_at <> old.updated_at and new."commandCenterStatus" is not null)
  execute function tell_of_bank_account();
