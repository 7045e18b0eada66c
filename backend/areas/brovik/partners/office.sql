-- What the office does with a sublet when its two businesses can't go on.

create function cancel_sublet(sublet_id text) returns void
language plpgsql as $$
declare
  cancelled brovik_sublets;
begin
  update brovik_sublets set status = 'cancelled', updated_at = now()
  where id = sublet_id and status not in ('completed', 'cancelled') returning * into cancelled;
  if cancelled.id is null then
    raise exception 'This sublet has ended already.' using errcode = 'PT409';
  end if;
  update brovik_sublet_offers set status = 'cancelled', updated_at = now()
  where id = cancelled.offer_id;
end
$$;

-- Until the office has looked into the sublet, neither side moves it on.
create function dispute_sublet(sublet_id text) returns void
language plpgsql as $$
begin
  update brovik_sublets set status = 'disputed', updated_at = now()
  where id = sublet_id and status not in ('completed', 'cancelled', 'disputed');
  if not found then
    raise exception 'This sublet has ended, or is disputed already.' using errcode = 'PT409';
  end if;
end
$$;

-- It goes on where it stood, unless somebody else has taken over the work.
create function settle_sublet(sublet_id text) returns void
language plpgsql as $$
declare
  disputed brovik_sublets;
begin
  select * into disputed from brovik_sublets where id = sublet_id and status = 'disputed' for update;
  if disputed.id is null then
    raise exception 'This sublet isn’t disputed.' using errcode = 'PT409';
  end if;
  perform check_parts_are_free(offer) from brovik_sublet_offers offer where id = disputed.offer_id;
  update brovik_sublets
  set updated_at = now(), status = (
    select from_status from brovik_sublet_audit_events event
    where event.sublet_id = disputed.id and to_status = 'disputed' order by occurred_at desc limit 1
  )
  where id = disputed.id;
end
$$;
