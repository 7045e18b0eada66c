-- What is looked for when a buyer has confirmed the receipt.
create index cofra_receivables_sale on cofra_receivables (market_agreement_id);
create index cofra_payout_requests_release on cofra_payout_requests ((metadata ->> 'releaseId'));
create index cofra_payout_requests_person on cofra_payout_requests (uid);
