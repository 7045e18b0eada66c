-- New ones have them from the beginning.
update cofra_payout_requests request
set metadata = metadata || jsonb_build_object(
  'ownerName', (select name from cofra_owners where user_id = request.uid),
  'accountName', (
    select holder from cofra_bank_accounts
    where user_id = request.uid and bank || ' ' || number = request.bank_account_id
  )
);
