-- Cancelled orders still had something to pay, and some had an old balance.
update brovik_orders job
set balance = due,
  balance_amount = due,
  payload = coalesce(payload, '{}') || jsonb_build_object('balance', due, 'balanceAmount', due)
from (
  select id, case
    when status = 'cancelled' or payload ->> 'fulfilmentStatus' = 'sold_out' then 0
    else greatest(total_amount - greatest(paid_amount, deposit_paid, 0), 0)
  end as due
  from brovik_orders
) fact
where job.id = fact.id and (balance, balance_amount) is distinct from (due, due);
