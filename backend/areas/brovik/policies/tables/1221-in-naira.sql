-- These were made while the office had chosen another currency for the platform, and couldn't be paid.
update brovik_orders
set currency = 'NGN', payload = payload || '{"currency": "NGN"}', changed_at = clock_timestamp()
where currency <> 'NGN';

update brovik_invoices set currency = 'NGN', metadata = metadata || '{"currency": "NGN"}'
where currency <> 'NGN';
