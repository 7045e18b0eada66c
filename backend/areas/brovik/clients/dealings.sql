-- Whether two people do business with each other, or are contacts. Only then may one send the other
-- notices, pushes and pictures.
create function have_dealings(one text, other text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
      select from brovik_business_handshakes
      where (client_uid, business_uid) in ((one, other), (other, one))
    ) or exists (
      select from brovik_job_requests where (sender_uid, receiver_uid) in ((one, other), (other, one))
    ) or exists (
      select from brovik_orders where (client_uid, business_uid) in ((one, other), (other, one))
    ) or exists (
      select from brovik_b2b_relationships
      where (business_a_uid, business_b_uid) in ((one, other), (other, one))
    ) or relationship_refusal(as_uuid(one), as_uuid(other)) is null
$$;

-- Whether a business may send somebody bills and its card: to its contacts, and to who has turned to it. What it alone
-- has begun is no reason for that, nor is what was before the other one has ended the contact.
create function may_bill(business text, client text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
      select from brovik_orders job where client_uid = client and business_uid = business and is_running(job)
    ) or exists (
      select from brovik_following_businesses where client_uid = client and business_uid = business
    ) or case
      when refusal is null then true
      when refusal = 'no_active_relationship' then exists (
        select from brovik_business_handshakes
        where client_uid = client and business_uid = business
          and (status = 'accepted' or type is distinct from 'business_card')
      ) or exists (
        select from brovik_job_requests where sender_uid = client and receiver_uid = business
      ) or exists (
        select from brovik_b2b_relationships
        where pair_key = least(business, client) || ':' || greatest(business, client)
          and (status = 'active' or initiator_uid = client)
      )
      else false
    end
  from relationship_refusal(as_uuid(business), as_uuid(client)) refusal
$$;

create function has_account(person text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (select from ov_users where id = as_uuid(person))
$$;

create function is_out_of_reach(sender text, recipient text) returns boolean
language sql stable security definer set search_path = public as $$
  select not has_account(recipient)
    or has_blocked(as_uuid(recipient), as_uuid(sender))
    or has_blocked_chat(as_uuid(recipient), as_uuid(sender))
$$;

create function may_notify(sender text, recipient text) returns boolean
language sql stable security definer set search_path = public as $$
  select sender <> recipient
    and have_dealings(sender, recipient)
    and not is_out_of_reach(sender, recipient)
$$;

-- For all that begins something between two people, or agrees on it. What runs already goes on.
create function require_reach(recipient text) returns void
language plpgsql stable as $$
begin
  if not has_account(recipient) then
    raise exception 'This person is no longer on Orvanta.' using errcode = 'PT404';
  end if;
  if is_out_of_reach(caller_uid(), recipient) then
    raise exception 'This person cannot be reached at the moment.';
  end if;
end
$$;
