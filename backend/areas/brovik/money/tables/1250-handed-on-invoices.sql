-- When the business has last handed the invoice on by SMS, or with another app.
alter table brovik_invoices add column sent_sms_at timestamptz;
