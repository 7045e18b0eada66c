-- Of a cancelled bill, nothing is unpaid.
update cofra_receivables set payment_status = 'cancelled' where status = 'cancelled';
update brovik_invoices
set payment_status = 'cancelled', metadata = metadata || '{"paymentStatus": "cancelled"}'
where lifecycle_status = 'cancelled' and payment_status <> 'refunded';
