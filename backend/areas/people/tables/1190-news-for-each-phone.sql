-- The phones that have heard of it, by `phone_of`: a person may have several.
alter table ov_relationship_events add column heard_by text[] not null default '{}';
alter table ov_contact_acceptances add column heard_by text[] not null default '{}';
