create policy "everyone uses rooms" on rooms for all using (true);

grant insert (id, title, tags, settings, visits),
  update (title, tags, settings, visits)
  on rooms to anon;

create policy "signed-in people read" on notes
  for select using ((select session_user_id()) is not null);
create policy "authors write" on notes
  for all using (author_id = (select session_user_id()));

grant insert (id, room_id, author_id, place, body), update (body) on notes to anon;

alter publication supabase_realtime add table notes;

create function who_am_i() returns uuid
language sql stable as $$ select session_user_id() $$;

create function notes_of(p_room int, p_most int default 10) returns setof notes
language sql stable as $$
  select * from notes where room_id = p_room order by place limit p_most
$$;

create function do_nothing() returns void
language sql as $$ $$;

create function wait_for_lock(p_lock int) returns void
language sql as $$ select pg_advisory_xact_lock(p_lock) $$;

create function count_to(p_last int) returns setof int
language sql as $$ select generate_series(1, p_last) $$;

create function repeat_text(p_text text, p_times int) returns text
language sql as $$ select repeat(p_text, p_times) $$;

create function refuse() returns void
language plpgsql as $$
begin
  raise exception 'Not today' using detail = 'It is closed', hint = 'Come tomorrow';
end
$$;

create policy "signed-in people use files" on storage.objects
  for all using (bucket_id in ('pictures', 'papers') and session_user_id() is not null);

-- All tables that contain a text, past the policies.
create function tables_with(p_text text) returns setof text
language plpgsql security definer as $$
declare
  stored regclass;
  is_found boolean;
begin
  for stored in select oid from pg_class where relkind = 'r' and relnamespace::regnamespace::text !~ '^pg_' loop
    execute format('select exists (select from %s row where strpos(row::text, $1) > 0)', stored)
      into is_found using p_text;
    if is_found then
      return next stored::text;
    end if;
  end loop;
end
$$;

-- A function's required arguments, with their types.
create function parameters_of(p_function text) returns jsonb
language sql stable as $$
  select coalesce(
    jsonb_object_agg(name, format_type(type, null)) filter (where name is not null), '{}'
  )
  from pg_proc
  left join lateral unnest(proargnames[:pronargs], proargtypes::oid[]) parameter (name, type)
    on true
  where proname = p_function
  group by pg_proc.oid
$$;

-- As if a message had been sent before.
create function send_earlier(p_message_id uuid, p_time timestamptz) returns void
language sql security definer as $$
  update ov_messages set sent_at = p_time where id = p_message_id
$$;

-- As if somebody had begun to add money days ago, and nobody had asked about it since.
create function begin_funding_earlier(p_reference text, p_days int) returns void
language sql security definer as $$
  update cofra_fundings
  set created_at = now() - p_days * interval '1 day', asked_at = now() - p_days * interval '1 day'
  where reference = p_reference
$$;

-- Gives a person so many contacts, with a conversation each unless there are to be fewer. Returns
-- their ids.
create function connect_with_many(p_person uuid, p_count int, p_conversations int default null)
  returns setof uuid
language sql security definer set search_path = public as $$
  with people as (
    insert into ov_users (display_name, phone)
    select 'Contact ' || number, '+1' || (1e12 + random() * 1e12)::bigint
    from generate_series(1, p_count) number
    returning id
  ), relationships as (
    insert into ov_relationships (low_user_id, high_user_id)
    select least(id, p_person), greatest(id, p_person) from people
  ), conversations as (
    insert into ov_conversations (conversation_key, last_message, last_message_at, updated_at)
    select least(id, p_person) || '_' || greatest(id, p_person), 'New message', hour_ago, hour_ago
    from people, (select now() - interval '1 hour' as hour_ago) times
    limit p_conversations
  )
  select id from people
$$;

-- Founds a group of these people and so many others, each with a phone.
create function found_crowded_group(p_people uuid[], p_others int) returns uuid
language plpgsql security definer set search_path = public as $$
declare
  conversation uuid := create_group(p_people[1], null, 'Crowd', 'private', '', '', null);
begin
  -- Without triggers: each member who joins is announced to all the others.
  perform set_config('session_replication_role', 'replica', true);
  with others as (
    insert into ov_users (display_name, phone)
    select 'Member ' || number, '+1' || (1e12 + random() * 1e12)::bigint
    from generate_series(1, p_others) number
    returning id
  ), phones as (
    insert into ov_device_keys (user_id, device_id, platform, public_encryption_key, algorithm)
    select id, id, 'android',
      encode(decode(md5(random()::text) || md5(random()::text), 'hex'), 'base64'),
      'x25519-xsalsa20-poly1305'
    from others
  )
  insert into ov_conversation_members (conversation_id, user_id, role)
  select conversation, member, 'member'
  from (select id from others union all select unnest(p_people[2:])) members (member);
  return conversation;
end
$$;

-- As if the server had changed a row by itself.
create function change_as_server(p_table text, p_id text, p_changes jsonb) returns void
language plpgsql security definer as $$
declare
  names text := (select string_agg(quote_ident(key), ', ') from jsonb_object_keys(p_changes) key);
begin
  execute format(
    'update %1$I set (%2$s) = (select %2$s from jsonb_populate_record(null::%1$I, $1)) where id::text = $2',
    p_table, names
  ) using p_changes, p_id;
end
$$;

-- As if the buyer had confirmed the receipt.
create function release_as_server(p_job text) returns void
language sql security definer as $$ select release_payment(id) from cofra_receivables where order_id = p_job $$;

-- The sum of all entries, and the wallets and held payments that differ from theirs.
create function check_ledger() returns jsonb
language sql security definer as $$
  select jsonb_build_object(
    'sum', (select sum(amount) from cofra_entries),
    'wrong', (
      select count(*) from cofra_wallets
      where balance <> balance_of('wallet:' || user_id) or reserved <> balance_of('reserve:' || user_id)
    )
  )
$$;

-- The copies of a business's bills that say something else than the ledger and the order do.
create function check_bills(p_business text) returns jsonb
language sql security definer set search_path = public as $$
  with bills as (
    select due, invoice, job, request, sale, coalesce(due.total, invoice.total) as total,
      greatest(job.paid_amount, job.deposit_paid, 0) as received,
      case
        when exists (select from cofra_movements where kind = 'pay' and subject = due.id::text)
          then 'paid_funds_governed'
        when invoice.id is null or job.id is null or job.status = 'cancelled'
          or job.payload ->> 'marketAgreementId' <> '' and sale.id is null
          or sale.fulfilment_status = 'sold_out'
          or not exists (select from ov_users where id::text = p_business) then 'cancelled'
        when invoice.delivery_status = 'sent' and job.status <> 'draft' then 'sent_awaiting_payment'
        else 'created'
      end as state
    from (select * from brovik_invoices where tailor_uid = p_business) invoice
    full join (select * from cofra_receivables where tailor_uid = p_business) due
      on due.invoice_id = invoice.id
    left join brovik_orders job on job.id = coalesce(due.order_id, invoice.order_id)
    left join cofra_requests request on request.cofra_receivable_id = due.id::text
    left join brovik_market_agreements sale on sale.id = job.payload ->> 'marketAgreementId'
  ), moved as (
    select left(subject, 36) as bill_id,
      naira(-sum(amount) filter (where kind = 'pay' and amount < 0)::bigint) as paid,
      naira(coalesce(sum(amount) filter (where kind = 'refund' and amount > 0), 0)::bigint) as refunded,
      naira(sum(amount) filter (where account in ('held:' || due.id, 'wallet:' || due.tailor_uid))::bigint)
        as kept
    from cofra_movements movement
    join cofra_entries on movement_id = movement.id
    join cofra_receivables due on due.id::text = left(subject, 36) and due.tailor_uid = p_business
    group by 1
  ), facts as (
    select *, state = 'paid_funds_governed' as is_paid,
      case
        when (job).status = 'cancelled' or (sale).fulfilment_status = 'sold_out' then 0
        else greatest(total - received, 0)
      end as balance_of_order,
      -- Nothing of the payment is left to the business.
      coalesce(refunded > 0 and (kept = 0 or refunded = paid), false) as is_returned,
      case when state in ('cancelled', 'paid_funds_governed') then 0 else greatest(total - received, 0) end
        as balance,
      -- Their order stays with the business, and nobody can pay it in Cofra.
      state <> 'paid_funds_governed' and (due).client_uid is distinct from (job).client_uid as has_left
    from bills left join moved on bill_id = (due).id::text
  )
  select coalesce(jsonb_agg(to_jsonb(copy) order by bill, name), '[]')
  from facts
  cross join lateral (
    select coalesce((due).invoice_id, (invoice).id) as bill, name, expected, found
    from (
      select 'receivable ' || key as name, value as expected, to_jsonb(due) -> key as found
      from jsonb_each(jsonb_build_object(
        'status', case when has_left then 'cancelled' else state end,
        'balance', case when has_left then 0 else balance end,
        'refunded_amount', coalesce(refunded, 0)
      ))
      where (due).id is not null
      union all
      select 'request ' || key, value, to_jsonb(request) -> key
      from jsonb_each(jsonb_build_object(
        'balance', case when has_left then 0 else balance end,
        'status', case
          when state = 'cancelled' or is_returned or has_left then 'cancelled'
          when balance = 0 then 'paid'
          when received > 0 then 'part_paid'
          else 'pending'
        end
      ))
      where (request).id is not null
      union all
      select 'invoice ' || key, value, to_jsonb(invoice) -> key
      from jsonb_each(jsonb_build_object(
        'lifecycle_status', case when is_returned then 'cancelled' else state end,
        'total', total, 'deposit_paid', received, 'balance', balance
      ))
      where (invoice).id is not null
      union all
      select 'order ' || key, value, to_jsonb(job) -> key
      from jsonb_each(jsonb_build_object('total_amount', total, 'balance', balance_of_order))
      where (job).id is not null
      union all
      select 'refund in the ' || copy, to_jsonb(sum), to_jsonb(written)
      from (values
        ('order', refunded, (job).refunded_amount),
        ('invoice', refunded, as_number((invoice).metadata ->> 'refundedAmount')),
        ('official invoice', total - refunded, (
          select official.total from brovik_official_invoices official
          where cofra_receivable_id = (due).id::text
        )),
        ('receipts', paid - refunded, (
          select sum(amount) from cofra_payment_receipts where metadata ->> 'piId' = (due).invoice_id
        )),
        ('funds', kept, (
          select total_tailor_amount from cofra_brovik_releases where receivable_id = (due).id
        ))
      ) refund (copy, sum, written)
      where is_paid
      union all
      select 'sale payment_status',
        to_jsonb(case when is_returned then 'refunded' when is_paid then 'paid' else 'unpaid' end),
        to_jsonb((sale).payment_status)
      where (sale).id is not null
    ) copies
    where coalesce(found, '0') <> expected
  ) copy
$$;
