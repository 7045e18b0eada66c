create function display_name_of(person uuid) returns text
language sql stable security definer set search_path = public as $$
  select display_name from ov_users where id = person
$$;

create function photo_of(person uuid) returns text
language sql stable security definer set search_path = public as $$
  select photo_url from ov_users where id = person
$$;
