-- What the business knows the order by.
alter table brovik_official_invoices add order_serial_no text;

update brovik_official_invoices document
set order_serial_no = coalesce(job.serial_no, job.id),
  client_name = coalesce(nullif(document.client_name, ''), job.client_name)
from brovik_orders job
where job.id = document.order_id;

update cofra_payment_receipts receipt
set metadata = receipt.metadata || jsonb_build_object(
  'clientName', due.client_name,
  'orderId', due.order_id,
  'orderSerialNo', coalesce(job.serial_no, job.id)
)
from cofra_receivables due
join brovik_orders job on job.id = due.order_id
where due.cofra_reference = receipt.reference;

update cofra_receivables due
set title = job.garment_type
from brovik_orders job
where job.id = due.order_id and due.title = 'Tailoring Order' and job.garment_type <> '';
