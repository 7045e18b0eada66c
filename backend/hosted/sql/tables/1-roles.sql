create extension pg_trgm;
create extension pgcrypto;
create extension "uuid-ossp";

create role anon nologin;
create role authenticated nologin;
create role service_role nologin bypassrls;
