create policy "both sides see the films" on brovik_transaction_evidence
  for select using ((select caller_uid()) in (seller_uid, buyer_uid));
-- There is no policy for changes: what was filmed stays as it is.
create policy "people add their own" on brovik_transaction_evidence
  for insert with check (created_by_uid = (select caller_uid()));

grant insert (
  transaction_type, order_id, order_reference, market_agreement_id, market_listing_id, return_id,
  business_id, payment_reference, delivery_reference, evidence_type, storage_path, mime_type,
  duration_seconds, file_size, file_hash, hash_algorithm, recording_timestamp, policy_version,
  device_session_evidence, metadata
) on brovik_transaction_evidence to anon;

-- Seller and buyer of an order or of an agreement.
create function sides_of(transaction_type text, transaction_id text)
returns table (seller text, buyer text)
language sql stable security definer set search_path = public as $$
  select business_uid, client_uid from brovik_orders
  where transaction_type = 'order' and id = transaction_id
  union all
  select seller_uid, buyer_uid from brovik_market_agreements
  where transaction_type = 'market' and id = transaction_id
$$;

create function guard_evidence() returns trigger
language plpgsql as $$
declare
  is_buyers boolean := new.evidence_type in ('ic_receipt_opening_video', 'ic_return_packaging_video');
begin
  -- A film belongs to one transaction. With the id of another, it would be evidence there as well.
  if new.transaction_type = 'order' then
    new.market_agreement_id := null;
  else
    new.order_id := null;
  end if;
  select seller, buyer into new.seller_uid, new.buyer_uid
  from sides_of(new.transaction_type, coalesce(new.order_id, new.market_agreement_id));
  if new.return_id is not null and not exists (
    select from brovik_returns
    where id = new.return_id and transaction_type = new.transaction_type
      and coalesce(order_id, market_agreement_id) = coalesce(new.order_id, new.market_agreement_id)
  ) then
    raise exception 'This return belongs to another transaction.';
  end if;
  if caller_uid() is distinct from (case when is_buyers then new.buyer_uid else new.seller_uid end) then
    raise exception 'This film is for the other side to take.';
  end if;
  if not exists (
    select from storage.objects
    where bucket_id = 'brovik-evidence' and name = new.storage_path and owner_id = session_user_id()
  ) then
    raise exception 'Upload the video first.';
  end if;
  new.created_by_uid := caller_uid();
  new.upload_timestamp := now();
  return new;
end
$$;

create trigger guard_evidence before insert on brovik_transaction_evidence
  for each row when (is_written_by_phone()) execute function guard_evidence();
