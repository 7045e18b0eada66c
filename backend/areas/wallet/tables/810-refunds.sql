-- What has gone back of a payment, in naira, and in how many refunds.
alter table cofra_receivables
  add column refunded_amount numeric(14, 2) not null default 0,
  add column refund_count int not null default 0;

-- For both sides' screens. Null while nothing has gone back.
alter table brovik_orders add column refunded_amount numeric;

-- Until now, a payment could go back once. The business may have kept an early share of it.
update cofra_receivables due
set refunded_amount = amount / 100.0,
  refund_count = 1,
  financial_status = case when total_tailor_amount > amount / 100.0 then 'released' else 'returned' end
from cofra_movements movement, cofra_entries entry, cofra_brovik_releases release
where kind = 'refund' and subject = due.id::text and movement_id = movement.id and amount > 0
  and receivable_id = due.id;

update cofra_brovik_releases
set total_tailor_amount = total_tailor_amount - refunded_amount,
  initial_access_amount = least(approved_wallet_amount, total_tailor_amount - refunded_amount),
  approved_wallet_amount = least(approved_wallet_amount, total_tailor_amount - refunded_amount),
  wallet_transfer_state = case financial_status when 'returned' then 'returned' else 'transferred' end
from cofra_receivables due
where due.id = receivable_id and refund_count > 0;

-- Orders, bills and receipts didn't say so.
update brovik_orders job
set refunded_amount = due.refunded_amount,
  payment_status = word,
  financial_status = due.financial_status,
  payload = job.payload || jsonb_build_object(
    'refundedAmount', due.refunded_amount, 'paymentStatus', word, 'financialStatus', due.financial_status
  )
from cofra_receivables due
cross join lateral (select case due.financial_status when 'returned' then 'refunded' else 'paid' end as word) state
where job.id = due.order_id and refund_count > 0;

update brovik_invoices invoice
set lifecycle_status = state,
  payment_status = word,
  financial_status = due.financial_status,
  metadata = invoice.metadata || jsonb_build_object(
    'status', state, 'lifecycleStatus', state, 'paymentStatus', word,
    'financialStatus', due.financial_status, 'refundedAmount', due.refunded_amount
  )
from cofra_receivables due
cross join lateral (
  select case due.financial_status when 'returned' then 'refunded' else 'paid' end as word,
    case due.financial_status when 'returned' then 'cancelled' else due.status end as state
) states
where invoice.id = invoice_id and refund_count > 0;

update cofra_requests request
set status = state,
  payment_status = word,
  metadata = request.metadata || jsonb_build_object(
    'status', state, 'paymentStatus', word, 'lifecycleStatus', null,
    'refundedAmount', due.refunded_amount
  )
from cofra_receivables due
cross join lateral (
  select case due.financial_status when 'returned' then 'refunded' else 'paid' end as word,
    case due.financial_status when 'returned' then 'cancelled' else 'paid' end as state
) states
where cofra_receivable_id = due.id::text and refund_count > 0;

update brovik_official_invoices official
set gross_amount = due.total,
  total = due.total - refunded_amount,
  paid_amount = due.total - refunded_amount,
  status = word,
  payment_status = word,
  payload = official.payload || jsonb_build_object(
    'grossAmount', due.total, 'totalAmount', due.total - refunded_amount,
    'paidAmount', due.total - refunded_amount, 'status', word, 'paymentStatus', word
  )
from cofra_receivables due
cross join lateral (select case due.financial_status when 'returned' then 'refunded' else 'paid' end as word) state
where official.id = 'OI-' || due.id and refund_count > 0;

insert into cofra_payment_receipts (
  uid, reference, amount, currency, status, metadata, paid_at, credited_at, created_at
)
select uid, reference || '-R1', -refunded_amount, receipt.currency, 'refunded',
  metadata || jsonb_build_object('receiptNo', (metadata ->> 'receiptNo') || '-R1'),
  movement.created_at, movement.created_at, movement.created_at
from cofra_payment_receipts receipt
join cofra_receivables due on cofra_reference = reference and refund_count > 0
join cofra_movements movement on kind = 'refund' and subject = due.id::text;
