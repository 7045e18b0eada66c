-- They are printed on cards, so each stays its business's, also without a profile.
create table brovik_shop_ids (
  -- As "look_of" has it.
  look text primary key,
  owner_uid text not null
);

insert into brovik_shop_ids
select translate(stable_shop_id, 'OIL', '011'), owner_uid from brovik_business_profiles
on conflict do nothing;
