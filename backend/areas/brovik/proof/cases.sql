-- Problems that a client or a business reports. Both sides and the office write in a case; the office
-- decides, approves returns and ends it.

create function is_open(report brovik_dispute_cases) returns boolean
language sql immutable as $$ select report.status in ('new', 'in_review') $$;

create function is_in_my_case(path text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_case_attachments
    join brovik_case_messages message on message.id = message_id
    join brovik_dispute_cases report on report.id = case_id
    where storage_path = path and caller_uid() in (customer_uid, tb_uid)
  )
$$;

create policy "both sides open the files of their cases" on storage.objects
  for select using (bucket_id = 'brovik-case-media' and is_in_my_case(name));

create function my_case(ticket_id uuid) returns brovik_dispute_cases
language plpgsql stable as $$
declare
  report brovik_dispute_cases;
begin
  select * into report from brovik_dispute_cases
  where id = ticket_id and caller_uid() in (customer_uid, tb_uid);
  if report.id is null then
    raise exception 'This case isn’t there any more.' using errcode = 'PT404';
  end if;
  return report;
end
$$;

-- What people have written stays in the case. Of what the office has decided, the news itself tells.
create function tell_others_of_message(
  report brovik_dispute_cases, sender text, decision text default null
) returns void
language sql as $$
  select tell_side(
    side, 'brovik_case_message', 'New message in a case',
    coalesce(report.case_reference || ': ' || decision, 'There is an answer in ' || report.case_reference || '.'),
    report.id
  )
  from unnest(array[report.customer_uid, report.tb_uid]) side where side is distinct from sender
$$;

create function brovik_create_dispute_case(
  p_transaction_type text, p_transaction_id text, p_reason text, p_requested_outcome text,
  p_description text
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  sides record;
  receipt jsonb := brovik_get_transaction_eligibility(p_transaction_type, p_transaction_id);
  report brovik_dispute_cases;
  is_new boolean := false;
begin
  -- Until the case has ended, nobody deletes this or their account.
  perform keep_accounts(array[buyer, seller]) from sides_of(p_transaction_type, p_transaction_id);
  perform lock_order(id) from brovik_orders where id = p_transaction_id
    or job_request_id = (select request_id from brovik_market_agreements where id = p_transaction_id);
  select * into sides from sides_of(p_transaction_type, p_transaction_id);
  if sides is null or caller_uid() is null or caller_uid() not in (sides.seller, sides.buyer) then
    raise exception 'Only the two sides can report a problem with this.';
  end if;
  if sides.buyer is null then
    raise exception 'This client isn’t on Orvanta.';
  end if;
  if not (has_account(sides.buyer) and has_account(sides.seller)) then
    raise exception 'The other side is no longer on Orvanta.' using errcode = 'PT404';
  end if;
  if trim(coalesce(p_description, '')) = '' or length(p_description) > 4000 then
    raise exception 'Describe the problem in up to 4,000 characters.';
  end if;
  -- Two phones that report at the same time get the same case.
  perform pg_advisory_xact_lock(hashtext(p_transaction_type || p_transaction_id));
  select * into report from brovik_dispute_cases reported
  where transaction_type = p_transaction_type and transaction_id = p_transaction_id
    and is_open(reported);
  if report.id is null then
    -- A sold garment can be returned for longer than a problem with it can be reported.
    if not coalesce((receipt ->> 'disputeEligible')::boolean, true)
      and not coalesce((receipt ->> 'returnEligible')::boolean, false)
    then
      raise exception 'The time for reporting a problem has ended.' using errcode = 'PT409';
    end if;
    is_new := true;
    insert into brovik_dispute_cases (
      case_reference, transaction_type, transaction_id, transaction_reference, customer_uid, tb_uid,
      opened_by_uid, issue_reason, requested_outcome, policy_version
    ) values (
      'TVR-' || upper(left(replace(gen_random_uuid()::text, '-', ''), 8)), p_transaction_type,
      p_transaction_id,
      (select serial_no from brovik_orders where p_transaction_type = 'order' and id = p_transaction_id),
      sides.buyer, sides.seller, caller_uid(), p_reason, p_requested_outcome,
      coalesce((frozen_rules_of(p_transaction_type, p_transaction_id)
        #>> '{disputeReturn,policyVersion}')::int, 0)
    )
    returning * into report;
    insert into brovik_case_messages (case_id, sender_user_id, sender_role, body)
    values (report.id, caller_uid(), role_in(report), trim(p_description));
    perform tell_side(
      case caller_uid() when sides.buyer then sides.seller else sides.buyer end,
      'brovik_case_opened', 'A problem was reported',
      'Read ' || report.case_reference || ' and answer in it.', report.id
    );
  end if;
  return jsonb_build_object(
    'caseId', report.id, 'caseReference', report.case_reference, 'duplicate', not is_new
  );
end
$$;

create function frozen_rules_of(transaction_type text, transaction_id text) returns jsonb
language sql stable as $$
  select policy_snapshot from brovik_orders where transaction_type = 'order' and id = transaction_id
  union all
  select policy_snapshot from brovik_market_agreements
  where transaction_type = 'market' and id = transaction_id
$$;

create function role_in(report brovik_dispute_cases) returns text
language sql stable as $$
  select case caller_uid() when report.customer_uid then 'client' else 'business' end
$$;

create function brovik_list_dispute_cases_for_transactions(
  p_transaction_type text, p_transaction_ids text[]
) returns jsonb
language sql stable security definer set search_path = public as $$
  select coalesce(jsonb_agg(jsonb_build_object(
    'customer_care_ticket_id', id,
    'transaction_id', transaction_id,
    'case_reference', case_reference,
    'current_resolution_state', status,
    'is_open', is_open(report),
    'opened_at', opened_at
  ) order by opened_at desc), '[]')
  from brovik_dispute_cases report
  where transaction_type = p_transaction_type and transaction_id = any (p_transaction_ids)
    and caller_uid() in (customer_uid, tb_uid)
$$;

create function brovik_list_dispute_cases_for_transaction(
  p_transaction_type text, p_transaction_id text
) returns jsonb
language sql stable as $$
  select brovik_list_dispute_cases_for_transactions(p_transaction_type, array[p_transaction_id])
$$;

create function brovik_get_dispute_case(p_ticket_id uuid) returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object(
    'case', to_jsonb(report) || jsonb_build_object(
      'customer_care_ticket_id', report.id,
      'customer_name', display_name_of(report.customer_uid::uuid),
      'tb_name', display_name_of(report.tb_uid::uuid),
      'business_uid', report.tb_uid,
      'business_name',
      (select business_name from brovik_business_profiles where owner_uid = report.tb_uid),
      'source_module', 'brovik_manager',
      'source_transaction_reference', report.transaction_reference
    ),
    'ticket', jsonb_build_object(
      'case_reference', report.case_reference, 'status', report.status, 'is_open', is_open(report)
    ),
    'partyRole', case role_in(report) when 'client' then 'ic' else 'tb' end
  )
  from my_case(p_ticket_id) report
$$;

create function brovik_list_dispute_case_messages(p_ticket_id uuid, p_limit integer) returns jsonb
language sql stable security definer set search_path = public as $$
  with report as (select * from my_case(p_ticket_id)),
  messages as (
    select message.* from brovik_case_messages message
    where case_id = (select id from report)
    order by sent_at desc limit greatest(p_limit, 1)
  )
  select jsonb_build_object(
    'messages', (
      select coalesce(jsonb_agg(
        to_jsonb(messages) || '{"delete_state": "active"}' order by sent_at
      ), '[]') from messages
    ),
    'attachments', (
      select coalesce(jsonb_agg(
        to_jsonb(file) || '{"storage_bucket": "brovik-case-media"}' order by message_id
      ), '[]')
      from brovik_case_attachments file where message_id in (select id from messages)
    ),
    'formalEvidence', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'id', film.id, 'evidence_category', evidence_type, 'source_kind', 'recorded_in_orvanta'
      ) order by film.created_at), '[]')
      from brovik_transaction_evidence film, report
      where film.transaction_type = report.transaction_type
        and report.transaction_id in (film.order_id, film.market_agreement_id)
    )
  )
$$;

create function add_case_message(report brovik_dispute_cases, words text, client_id text)
returns brovik_case_messages
language plpgsql as $$
declare
  message brovik_case_messages;
begin
  -- The office may be ending it at this moment.
  perform from brovik_dispute_cases stored where id = report.id and is_open(stored) for share;
  if not found then
    raise exception 'This case has ended.' using errcode = 'PT409';
  end if;
  insert into brovik_case_messages (case_id, sender_user_id, sender_role, body, client_message_id)
  values (report.id, caller_uid(), role_in(report), words, client_id)
  on conflict (case_id, sender_user_id, client_message_id) do nothing
  returning * into message;
  if message.id is not null then
    perform tell_others_of_message(report, caller_uid());
    return message;
  end if;
  select * into message from brovik_case_messages
  where case_id = report.id and sender_user_id = caller_uid() and client_message_id = client_id;
  return message;
end
$$;

create function brovik_send_dispute_case_message(
  p_ticket_id uuid, p_body text, p_client_message_id text
) returns jsonb
language plpgsql security definer set search_path = public as $$
begin
  if trim(coalesce(p_body, '')) = '' or length(p_body) > 5000 then
    raise exception 'Write up to 5,000 characters.';
  end if;
  return to_jsonb(add_case_message(my_case(p_ticket_id), trim(p_body), p_client_message_id));
end
$$;

create function brovik_add_dispute_case_attachment(
  p_ticket_id uuid, p_attachment_kind text, p_storage_path text, p_mime_type text,
  p_original_name text, p_size_bytes bigint, p_duration_ms bigint, p_file_hash text,
  p_hash_algorithm text, p_caption text, p_client_message_id text
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  message brovik_case_messages;
begin
  if not exists (
    select from storage.objects
    where bucket_id = 'brovik-case-media' and name = p_storage_path and owner_id = session_user_id()
  ) then
    raise exception 'Upload the file first.';
  end if;
  message := add_case_message(my_case(p_ticket_id), coalesce(p_caption, ''), p_client_message_id);
  insert into brovik_case_attachments (
    message_id, attachment_kind, storage_path, mime_type, original_name, size_bytes, duration_ms,
    file_hash, hash_algorithm
  ) values (
    message.id, p_attachment_kind, p_storage_path, p_mime_type, p_original_name, p_size_bytes,
    p_duration_ms, p_file_hash, coalesce(p_hash_algorithm, 'MD5')
  )
  on conflict (message_id) do nothing;
  return to_jsonb(message);
end
$$;
