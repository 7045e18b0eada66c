-- What somebody leaves when they delete their account.

create function is_running(job brovik_orders) returns boolean
language sql immutable as $$ select job.status not in ('draft', 'delivered', 'cancelled') $$;

-- What the deletion of an account would end, for its owner to read. Null where there is none.
create function open_affairs(person text) returns text[]
language sql stable as $$
  select array_remove(array(
    select case count when 0 then null when 1 then '1 ' || one else count || ' ' || many end
    from (values
      (
        (select count(*) from brovik_orders job where business_uid = person and is_running(job)),
        'order that you are working on', 'orders that you are working on'
      ),
      (
        (select count(*) from brovik_orders job where client_uid = person and is_running(job)),
        'order that a business is working on for you', 'orders that businesses are working on for you'
      ),
      (
        (select count(*) from brovik_job_requests
         where person in (sender_uid, receiver_uid) and workflow_stage in ('pending_review', 'negotiating')),
        'request that is still discussed', 'requests that are still discussed'
      ),
      (
        (select count(*) from brovik_sublets
         where person in (origin_business_uid, receiving_business_uid)
           and status not in ('completed', 'cancelled')),
        'job shared with another business', 'jobs shared with other businesses'
      ),
      (
        (select count(*) from brovik_b2b_relationships
         where person in (business_a_uid, business_b_uid) and status in ('pending', 'active', 'suspended')),
        'partnership with another business', 'partnerships with other businesses'
      ),
      (
        (select count(*) from kelbo_unsigned_contracts(person::uuid)),
        'contract that is not signed yet', 'contracts that are not signed yet'
      ),
      (
        (select count(*) from kelbo_open_bargains(person::uuid)),
        'quotation or offer that waits for an answer', 'quotations or offers that wait for an answer'
      ),
      (
        (select count(*) from kelbo_businesses where owner_user_id = person::uuid and decision = 'approved'),
        'business that you have registered on Kelbo', 'businesses that you have registered on Kelbo'
      )
    ) affair (count, one, many)
  ), null)
$$;

-- The other sides read it in their lists, and "tell_of_order" tells them.
create function end_orders_of(person text) returns void
language plpgsql as $$
declare
  job brovik_orders;
  is_business boolean;
  is_cancelled boolean;
  words text;
begin
  for job in
    select * from brovik_orders open
    where person in (business_uid, client_uid) and is_running(open)
      -- The client has got the garment, and owes a part of its price.
      or person = client_uid and balance > 0
    order by id
  loop
    is_business := job.business_uid = person;
    is_cancelled := is_business or exists (
      select from brovik_market_agreements
      where id = job.payload ->> 'marketAgreementId' and payment_status = 'unpaid'
    );
    words := format(
      case
        when is_business then '%s has closed. Your order %s is cancelled.'
        when is_cancelled then '%s has deleted their account. Their order %s is cancelled.'
        else '%s has deleted their account. Their order %s stays with you.'
      end,
      case when is_business then business_name_of(person) else coalesce(
        (select nullif(display_name, '') from ov_users where id = person::uuid), 'The other side'
      ) end,
      coalesce(nullif(job.serial_no, ''), nullif(job.garment_type, ''), '')
    );
    update brovik_orders
    set status = case when is_cancelled then 'cancelled' else status end,
      -- The business goes on as for a client who has never had an account, and can end the order itself.
      client_uid = case when is_business then client_uid end,
      customer_uid = case when is_business then customer_uid end,
      timeline = merge_entries(timeline, jsonb_build_array(jsonb_build_object(
        'id', 'TL-left-' || id, 'type', 'other_side_left', 'title', words,
        'createdAt', floor(extract(epoch from now()) * 1000)
      )))
    where id = job.id;
  end loop;
end
$$;

create function end_partnerships_of(person text) returns void
language plpgsql as $$
begin
  perform cancel_sublet(id) from brovik_sublets
  where person in (origin_business_uid, receiving_business_uid)
    and status not in ('completed', 'cancelled');
  update brovik_sublet_offers set status = 'cancelled', updated_at = now()
  where person in (origin_business_uid, receiving_business_uid) and status in ('offered', 'negotiating');
  update brovik_b2b_relationships
  set status = 'ended', ended_at = now(), last_status_changed_by_uid = person, updated_at = now()
  where person in (business_a_uid, business_b_uid) and status in ('pending', 'active', 'suspended');
end
$$;

-- What only the owner of an account had goes with it. Orders and invoices stay for the other side.
create function close_business() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  person text := old.id::text;
begin
  -- Before the orders, as whoever sells or pays for a garment locks them first, too.
  update brovik_market_listings set status = 'paused' where seller_uid = person;
  perform end_partnerships_of(person);
  perform end_orders_of(person);
  -- Nobody waits for their payment any more.
  update brovik_market_agreements
  set payment_status = 'cancelled', fulfilment_status = 'cancelled', updated_at = now()
  where person in (seller_uid, buyer_uid) and payment_status = 'unpaid';
  update brovik_job_requests request
  set workflow_stage = case person when sender_uid then 'cancelled' else 'rejected' end,
    status = case person when sender_uid then 'cancelled' else 'rejected' end, updated_at = now()
  where person in (sender_uid, receiver_uid) and workflow_stage in ('pending_review', 'negotiating')
    -- Its client waits for an order that nobody opens any more.
    or person = receiver_uid and workflow_stage = 'technical_confirmed' and not is_purchase(payload)
      and not exists (select from brovik_orders where job_request_id = request.id and status <> 'draft');
  delete from brovik_business_profiles where owner_uid = person;
  delete from brovik_native_snapshots where id = person;
  delete from items where owner_id = person;
  delete from commander_audit_events where person in ("actorUid", "clientUid");
  delete from brovik_following_businesses where person in (client_uid, business_uid);
  delete from brovik_business_handshakes where person in (client_uid, business_uid);
  delete from brovik_contacts where tailor_uid = person;
  -- Businesses keep their former client as somebody without an account.
  update brovik_contacts set uid = null, updated_at = now() where uid = person;
  delete from brovik_staff where business_uid = person;
  delete from brovik_inventory where owner_uid = person;
  delete from brovik_inventory_events where owner_uid = person;
  delete from brovik_measurement_setup where owner_uid = person;
  delete from brovik_individual_measurements where owner_uid = person;
  delete from brovik_tamsel_designs where owner_uid = person;
  delete from brovik_catalog where tailor_uid = person;
  return old;
end
$$;

create trigger close_business before delete on ov_users
  for each row execute function close_business();
