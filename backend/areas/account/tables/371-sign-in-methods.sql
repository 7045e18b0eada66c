-- How the person proved who they are.
alter table ov_sessions add column auth_method text;
