-- When its client first opened it.
alter table brovik_invoices add column viewed_at timestamptz;
