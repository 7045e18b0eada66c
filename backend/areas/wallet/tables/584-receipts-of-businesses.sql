drop index cofra_payment_receipts_metadata;
create index cofra_payment_receipts_business
  on cofra_payment_receipts ((metadata ->> 'tailorUid'), created_at desc);
