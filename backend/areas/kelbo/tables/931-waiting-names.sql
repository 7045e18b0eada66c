-- The name under which an approved business wants to trade, until the office agrees. Empty without one.
alter table kelbo_businesses add column waiting_name text not null default '';
