-- The total that the invoice had when the business last handed it on by SMS, or with another app.
alter table brovik_invoices add column sent_sms_total numeric;
