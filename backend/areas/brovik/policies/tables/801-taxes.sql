-- All percents that the office has ever set: orders keep theirs.
create table brovik_taxes (percent numeric primary key);

insert into brovik_taxes
select "vatPercent"::numeric from orvanta_global_settings
where id = 'finance' and "vatPercent" ~ '^\d+(\.\d+)?$';
