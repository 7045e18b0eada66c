-- How others read the name of a party: see `kelbo_relationships`.
create function kelbo_name_of(party text) returns text
language sql stable as $$
  select coalesce(
    (select display_name from ov_users where id = as_uuid(split_part(party, ':', 2))),
    (
      select coalesce(nullif(trading_name, ''), legal_name) from kelbo_businesses
      where id = as_uuid(split_part(party, ':', 2))
    ),
    'Deleted account'
  )
$$;

-- Why nothing new can be agreed with a party: "suspended", "revoked" or "deleted". Null if it can.
create function kelbo_end_of(party text) returns text
language sql stable as $$
  select case
    when party like 'business:%' then (
      select case
        when 'revoked' in (verification_level, coalesce(decision, '')) then 'revoked'
        when 'suspended' in (verification_level, coalesce(decision, '')) then 'suspended'
      end
      from kelbo_businesses where id = as_uuid(split_part(party, ':', 2))
    )
    when not exists (select from ov_users where id = as_uuid(split_part(party, ':', 2))) then 'deleted'
  end
$$;
