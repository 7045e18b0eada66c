create policy "signed-in people read the policies" on brovik_policies
  for select using ((select caller_uid()) is not null);
create policy "finance staff set the service charge" on brovik_policies
  for update using ((select has_staff_role('super_admin', 'finance_admin')));

grant update (vantic_percent) on brovik_policies to anon;

alter publication supabase_realtime add table brovik_policies;

-- Each change is a new version, and the former one is kept for the orders made under it.
create function keep_former_policy() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if not (new.vantic_percent > 0 and new.vantic_percent <= 100) then
    raise exception 'Vantic can’t be switched off. Its rate is above 0 and at most 100 %%.';
  end if;
  insert into brovik_former_policies (policy_version, policy)
  values (old.policy_version, to_jsonb(old));
  new.policy_version := old.policy_version + 1;
  new.updated_at := now();
  return new;
end
$$;

create trigger keep_former_policy before update on brovik_policies
  for each row when (old.id = 'default' and to_jsonb(old) <> to_jsonb(new))
  execute function keep_former_policy();

create function keep_tax() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update brovik_taxes set replaced_at = now()
  where percent <> as_number(new."vatPercent") and replaced_at is null;
  insert into brovik_taxes select as_number(new."vatPercent")
  where as_number(new."vatPercent") between 0 and 100
  on conflict (percent) do update set replaced_at = null;
  return null;
end
$$;

create trigger keep_tax after insert or update on orvanta_global_settings
  for each row when (new.id = 'finance') execute function keep_tax();

-- The policy that was in force under this version, or null.
create function brovik_policy_of(version int) returns jsonb
language sql stable security definer set search_path = public as $$
  select to_jsonb(policy) from brovik_policies policy
  where id = 'default' and policy_version = version
  union all
  select policy from brovik_former_policies where policy_version = version
$$;
