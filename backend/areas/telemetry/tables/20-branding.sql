-- The one logo that dashboards show in place of the app's own. Phones keep a logo by its version.
create table ov_branding (
  version int not null,
  is_active boolean not null
);

insert into ov_branding values (1, false);
