create function public_identity(person ov_users) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'ovUserId', person.id,
    'name', person.display_name,
    'phone', person.phone,
    'avatar', coalesce(person.photo_url, '')
  )
$$;

-- A pattern for texts that contain this one. Its own wildcards have no effect.
create function containing(part text) returns text
language sql immutable as $$ select '%' || regexp_replace(part, '([\\%_])', '\\\1', 'g') || '%' $$;

-- Patterns for the words of a search, each of which has to be in the text, the longest first. None fits
-- every text.
create function patterns_of(search text) returns text[]
language sql immutable as $$
  select array(
    select containing(word) from regexp_split_to_table(trim(search), '\s+') word where word <> ''
    order by length(word) desc
  )
$$;

-- Indexes find up to three words; the others are compared. The shortest comes first, as indexes don't know
-- words of one or two letters: so these refuse at once what the others have found.
create function has_all(words text, patterns text[]) returns boolean
language sql immutable as $$
  select words like coalesce(patterns[3], '%') and words like coalesce(patterns[2], '%')
    and words like coalesce(patterns[1], '%')
    and (cardinality(patterns) <= 3 or words like all (patterns))
$$;

-- Nobody gets to list everybody.
create function count_search(worth interval, person uuid default session_user_id()) returns void
language sql as $$
  select count_use(
    'searches', worth, '10 minutes', person,
    'You have searched for many people. Wait a few minutes, then try again.'
  )
$$;

-- Strangers see a number only if they know all of it, in any spelling.
create function identity_by_number(person ov_users, number text) returns jsonb
language sql immutable as $$
  select public_identity(person) || case
    when phone_key(person.phone) = phone_key(number) then '{}' else '{"phone": ""}'::jsonb
  end
$$;

-- Finds names by their words in any order, and whole numbers.
create function orvanta_search_users_for_contact(p_query text, p_requester_uid uuid)
returns setof jsonb
language plpgsql security definer set search_path = public
-- Each search is planned for its own words: an index finds rare ones, and common ones are everywhere.
set plan_cache_mode = force_custom_plan as $$
declare
  me uuid := require_own_id(p_requester_uid);
  words text[] := patterns_of(plain_letters(p_query));
  number text := case when p_query !~ '[^\d\s()+-]' then p_query end;
begin
  if trim(p_query) = '' then
    return;
  end if;
  perform count_search('10 seconds');
  return query
    select identity_by_number(person, number) from ov_users person
    where person.id <> me
      and (has_all(plain_letters(display_name), words) or phone_key(phone) = phone_key(number))
    order by display_name, created_at
    limit 25;
end
$$;

-- For the staff. It also finds parts of numbers, and ids by their beginning, which stands for people.
create function orvanta_search_users_for_staff(p_query text) returns setof jsonb
language plpgsql stable security definer set search_path = public
set plan_cache_mode = force_custom_plan as $$
declare
  words text[] := patterns_of(plain_letters(p_query));
  digits text := case when p_query !~ '[^\d\s()+-]' then ltrim(regexp_replace(p_query, '\D', '', 'g'), '0') end;
  known text := replace(substring(trim(p_query) from '(?i)^[\da-f]{8}(?:-[\da-f-]{27})?$'), '-', '');
begin
  if trim(p_query) = '' or not sees_people() then
    return;
  end if;
  return query
    select to_jsonb(person) from ov_users person
    where has_all(plain_letters(display_name), words)
      or phone_key(phone) like containing(nullif(digits, ''))
      or person.id between rpad(known, 32, '0')::uuid and rpad(known, 32, 'f')::uuid
    order by display_name, created_at
    limit 25;
end
$$;

-- If an old id and a number belong to different people, nobody can say who is meant.
create function orvanta_resolve_contact_identity(
  p_requester_user_id uuid, p_legacy_uid text, p_phone text
) returns jsonb
language plpgsql security definer set search_path = public as $$
begin
  perform require_own_id(p_requester_user_id);
  perform count_search('1 second');
  return (
    select case count(*)
      when 0 then jsonb_build_object('status', 'unresolved')
      when 1 then jsonb_build_object(
        'status', 'resolved', 'user', jsonb_agg(identity_by_number(person, p_phone)) -> 0
      )
      else jsonb_build_object('status', 'ambiguous')
    end
    from ov_users person
    where person.id = as_uuid(p_legacy_uid) or phone_key(person.phone) = phone_key(p_phone)
  );
end
$$;
