-- Bills whose deposit was no number had become free.
update cofra_receivables set balance = greatest(total - paid_amount, 0)
where status in ('created', 'sent_awaiting_payment') and balance <> greatest(total - paid_amount, 0);

update brovik_invoices
set balance = greatest(total - deposit_paid, 0),
  payment_status = 'proforma_unpaid',
  metadata = metadata || jsonb_build_object(
    'balance', greatest(total - deposit_paid, 0), 'paymentStatus', 'proforma_unpaid',
    'depositPaid', deposit_paid, 'paidAmount', deposit_paid
  )
where lifecycle_status in ('created', 'sent_awaiting_payment') and metadata ->> 'depositPaid' = 'NaN';
