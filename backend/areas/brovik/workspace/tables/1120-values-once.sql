-- Each value is in its column now. Until here, some were only in the copy beside it, by one of the app's names.
do $$
declare
  found record;
begin
  for found in
    select table_name, column_name, case
      when data_type = 'jsonb' then format('case when jsonb_typeof(%s) in (''array'', ''object'') then %1$s end', json)
      when data_type = 'boolean' then format('%s = ''true''', words)
      when data_type ~ '^timestamp' then format(
        'case when %1$s ~ ''^\d+$'' then to_timestamp(%1$s::numeric / 1000)
          when %1$s ~ ''^\d{4}-\d\d-\d\d'' then %1$s::timestamptz end', words
      )
      when data_type = 'text' then words
      else format(
        'case when %1$s ~ ''^-?\d+(\.\d+)?$'' then %1$s::numeric
          when %1$s ~ ''^\d\d/\d\d/\d{4}$'' then extract(epoch from to_date(%1$s, ''DD/MM/YYYY'')) * 1000 end', words
      )
    end as value
    from (values
      ('brovik_orders', 'payload', '{
        "client_name": "customerName", "client_phone": "customerPhone", "title": "orderTitle", "description": "notes",
        "job_request_id": "acceptedRequestId", "service_request_id": "requestId", "fabric_photo": "fabricImage",
        "pi_v2_id": "piId", "total_amount": "amount", "orvanta_service_charge_enabled": "vanticEnabled",
        "orvanta_service_charge_pct": "vanticPercent", "orvanta_service_charge_amount": "vanticAmount"
      }'::jsonb),
      ('brovik_invoices', 'metadata', '{
        "serial_no": "piNo", "tailor_name": "businessName", "tailor_phone": "businessPhone", "total": "totalAmount",
        "lifecycle_status": "status", "deposit_paid": "paidAmount",
        "orvanta_service_charge_enabled": "vanticEnabled", "orvanta_service_charge_pct": "vanticPercent",
        "orvanta_service_charge_amount": "vanticAmount"
      }'),
      ('brovik_job_requests', 'payload', '{"sender_uid": "fromUid", "receiver_uid": "toUid"}')
    ) copied (name, copy, others)
    join information_schema.columns on table_schema = 'public' and table_name = name and data_type <> 'ARRAY'
      and column_name <> copy
    cross join lateral (
      select array_agg(format('%I -> %L', copy, field)) as fields
      from unnest(array[
        (select string_agg(case place when 1 then word else initcap(word) end, '' order by place)
          from string_to_table(regexp_replace(column_name, '_ms$', ''), '_') with ordinality part (word, place)),
        column_name,
        others ->> column_name
      ]) field
      where field is not null
    ) named
    cross join lateral (
      select format('coalesce(%s)', array_to_string(fields, ', ')) as json,
        format('coalesce(%s)', (
          select string_agg(format('nullif(%s, '''')', replace(field, ' -> ', ' ->> ')), ', ')
          from unnest(fields) field
        )) as words
    ) places
  loop
    execute format(
      'update %1$I set %2$I = %3$s where coalesce(%2$I::text, '''') in ('''', ''[]'', ''{}'') and %3$s is not null',
      found.table_name, found.column_name, found.value
    );
  end loop;
end
$$;
