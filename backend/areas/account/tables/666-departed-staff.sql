-- Staff who had deleted their account kept their place.
delete from commander_users where not exists (select from ov_users where id::text = uid);
