-- Bills of cancelled, deleted and sold-out work were left open, and those of reopened orders cancelled.
update cofra_receivables due
set status = state, paid_amount = paid, balance = case state when 'cancelled' then 0 else greatest(total - paid, 0) end
from (
  select due.id,
    coalesce(greatest(job.deposit_paid, job.paid_amount, 0), due.paid_amount) as paid,
    case
      when invoice.id is null or job.id is null or job.status = 'cancelled'
        or job.payload ->> 'marketAgreementId' is not null
        and coalesce(sale.fulfilment_status, 'sold_out') = 'sold_out'
        or not exists (select from ov_users where ov_users.id::text = due.tailor_uid) then 'cancelled'
      when invoice.delivery_status = 'sent' or due.status = 'sent_awaiting_payment'
        then 'sent_awaiting_payment'
      else 'created'
    end as state
  from cofra_receivables due
  left join brovik_invoices invoice on invoice.id = due.invoice_id
  left join brovik_orders job on job.id = due.order_id
  left join brovik_market_agreements sale on sale.id = job.payload ->> 'marketAgreementId'
  where due.status <> 'paid_funds_governed' and due.tailor_uid <> ''
) fact
where due.id = fact.id;

update cofra_requests request
set paid_amount = due.paid_amount,
  balance = due.balance,
  status = word,
  payment_status = case word when 'part_paid' then 'partial' when 'pending' then 'unpaid' else word end,
  metadata = coalesce(request.metadata, '{}') || jsonb_build_object(
    'status', word,
    'paymentStatus', case word when 'part_paid' then 'partial' when 'pending' then 'unpaid' else word end,
    'paidAmount', due.paid_amount,
    'balance', due.balance
  )
from cofra_receivables due
cross join lateral (
  select case
    when due.status = 'cancelled' then 'cancelled'
    when due.balance = 0 then 'paid'
    when due.paid_amount > 0 then 'part_paid'
    else 'pending'
  end as word
) state
where cofra_receivable_id = due.id::text;

-- Invoices say the same as the wallet, or follow their order until it knows them.
update brovik_invoices invoice
set lifecycle_status = fact.state,
  total = fact.total,
  deposit_paid = fact.paid,
  balance = fact.balance,
  payment_status = fact.payment,
  metadata = coalesce(metadata, '{}') || jsonb_build_object(
    'status', fact.state, 'lifecycleStatus', fact.state, 'totalAmount', fact.total,
    'depositPaid', fact.paid, 'paidAmount', fact.paid, 'balance', fact.balance,
    'paymentStatus', fact.payment
  )
from (
  select id, state, total, paid,
    case state when 'cancelled' then 0 else greatest(total - paid, 0) end as balance,
    case when paid >= total then 'paid' when paid > 0 then 'partial' else 'proforma_unpaid' end as payment
  from (
    select invoice.id,
      coalesce(due.total, invoice.total, 0) as total,
      coalesce(due.paid_amount, greatest(job.deposit_paid, job.paid_amount, 0)) as paid,
      coalesce(due.status, case
        when job.id is null or job.status = 'cancelled'
          or not exists (select from ov_users where ov_users.id::text = job.business_uid) then 'cancelled'
        when invoice.delivery_status = 'sent' then 'sent_awaiting_payment'
        else 'created'
      end) as state
    from brovik_invoices invoice
    left join cofra_receivables due on due.invoice_id = invoice.id
    left join brovik_orders job on job.id = invoice.order_id
  ) facts
) fact
where invoice.id = fact.id;

-- Clients had deleted these from their list before they paid.
update brovik_job_requests request set hidden_from = array_remove(hidden_from, client_uid)
from brovik_orders job
where request.id = job_request_id and hidden_from_client and receipt_confirmed_at is null
  and job.status <> 'delivered' and job.payload @> '{"cofraPayments": [{}]}';
update brovik_orders set hidden_from_client = false
where hidden_from_client and receipt_confirmed_at is null
  and status <> 'delivered' and payload @> '{"cofraPayments": [{}]}';
