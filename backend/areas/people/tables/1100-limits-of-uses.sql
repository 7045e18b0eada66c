-- Not only searches have such a limit.
alter table ov_search_limits rename to ov_use_limits;
alter table ov_use_limits add column use text not null default 'searches';
alter table ov_use_limits alter column use drop default;
alter table ov_use_limits drop constraint ov_search_limits_pkey, add primary key (user_id, use);
