-- What a client has received: the money goes to the business only for that.
alter table brovik_orders
  add column received_by text,
  add column received_total numeric,
  add column received_bill uuid;

update brovik_orders job
set received_by = client_uid, received_total = total_amount,
  received_bill = (select id from cofra_receivables where order_id = job.id and status = 'paid_funds_governed')
where receipt_confirmed_at is not null;

-- Older phones had the price of the work in another column.
update brovik_orders set subtotal = base_tailoring_amount
where coalesce(subtotal, 0) = 0 and base_tailoring_amount > 0;

-- A sale has one order.
update brovik_orders job set payload = payload - 'marketAgreementId'
where exists (
  select from brovik_orders first
  where first.payload ->> 'marketAgreementId' = job.payload ->> 'marketAgreementId'
    and (first.created_at_ms, first.id) < (job.created_at_ms, job.id)
);
create unique index brovik_orders_sale on brovik_orders ((payload ->> 'marketAgreementId'));

alter table brovik_orders
  alter fabric_cost set default 0,
  alter currency set default 'NGN',
  alter measurements set default '[]';

-- Nothing is what its default says: guards compare it.
do $$
declare
  found record;
begin
  for found in
    select table_name, column_name, column_default from information_schema.columns
    where table_schema = 'public' and column_default is not null and is_nullable = 'YES'
      and table_name in ('brovik_orders', 'brovik_invoices', 'brovik_job_requests', 'brovik_market_agreements')
  loop
    execute format(
      'update %1$I set %2$I = %3$s where %2$I is null; alter table %1$I alter %2$I set not null',
      found.table_name, found.column_name, found.column_default
    );
  end loop;
end
$$;
