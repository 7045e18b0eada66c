/*
 * What businesses do with each other stays on record, and the other one hears of it. Both do when the
 * office acts. `told` follows the name of the business, or stands alone if there is none. An event names its
 * business if another one's step has led to it.
 */
create function record_deal(event brovik_sublet_audit_events, title text, told text) returns void
language plpgsql security definer set search_path = public as $$
declare
  recipient text;
  actor_name text;
begin
  event.id := gen_random_uuid();
  event.actor_business_uid := coalesce(event.actor_business_uid, caller_uid());
  select business_name into actor_name
  from brovik_business_profiles where owner_uid = event.actor_business_uid;
  event.details := '{}';
  event.occurred_at := clock_timestamp();
  insert into brovik_sublet_audit_events select event.*;
  foreach recipient in array array[event.party_a_uid, event.party_b_uid] loop
    continue when recipient = event.actor_business_uid;
    insert into brovik_sublet_notifications (
      notification_type, title, message, recipient_business_uid, sender_business_uid,
      b2b_relationship_id, sublet_id, sublet_offer_id, parent_order_id, action, priority
    ) values (
      event.event_type, title, concat_ws(' ', coalesce(actor_name, 'The office'), told),
      recipient, event.actor_business_uid, event.b2b_relationship_id, event.sublet_id, event.sublet_offer_id,
      case recipient when event.party_a_uid then event.parent_order_id end,
      jsonb_build_object(
        'screen', 'sublet',
        'section', case recipient when event.party_a_uid then 'outgoing' else 'incoming' end
      ),
      'high'
    );
  end loop;
end
$$;

-- Partners know their work by the garment. Its code stands below.
create function headed_by(garment text, title text) returns text
language sql immutable as $$ select concat_ws(' · ', nullif(garment, ''), title) $$;

create function record_link() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_op = 'UPDATE' and old.status = new.status then
    return null;
  end if;
  perform record_deal(
    jsonb_populate_record(null::brovik_sublet_audit_events, jsonb_build_object(
      'event_type', 'sublet_partner_' || new.status,
      'entity_type', 'relationship',
      'entity_id', new.id,
      'b2b_relationship_id', new.id,
      'party_a_uid', new.business_a_uid,
      'party_b_uid', new.business_b_uid,
      'from_status', case tg_op when 'UPDATE' then old.status end,
      'to_status', new.status
    )),
    case new.status when 'pending' then 'B2B handshake' else 'B2B relationship ' || new.status end,
    case new.status
      when 'pending' then 'wants to exchange work with you.'
      when 'active' then 'has accepted your handshake.'
      when 'declined' then 'has declined your handshake.'
      when 'suspended' then 'has suspended your relationship.'
      else 'has ended your relationship.'
    end
  );
  return null;
end
$$;

create trigger record_link after insert or update on brovik_b2b_relationships
  for each row execute function record_link();

create function record_offer() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  made_sublet text := (select id from brovik_sublets where offer_id = new.id);
begin
  -- A cancelled sublet, which is on record itself, cancels its offer.
  if new.status = 'cancelled' and made_sublet is not null
    or tg_op = 'UPDATE' and (old.status, old.current_round) = (new.status, new.current_round)
  then
    return null;
  end if;
  perform record_deal(
    jsonb_populate_record(null::brovik_sublet_audit_events, jsonb_build_object(
      'event_type', 'sublet_offer_' || new.status,
      'entity_type', 'offer',
      'entity_id', new.id,
      'b2b_relationship_id', new.b2b_relationship_id,
      'sublet_offer_id', new.id,
      'sublet_id', made_sublet,
      'parent_order_id', new.parent_order_id,
      'party_a_uid', new.origin_business_uid,
      'party_b_uid', new.receiving_business_uid,
      'actor_business_uid', case new.status when 'cancelled' then new.origin_business_uid end,
      'from_status', case tg_op when 'UPDATE' then old.status end,
      'to_status', new.status,
      'amount', new.current_amount
    )),
    headed_by(new.garment_type, case new.status
      when 'offered' then 'New Sublet offer'
      when 'negotiating' then 'Sublet counteroffer'
      else 'Sublet offer ' || new.status
    end),
    case new.status
      when 'offered' then 'offers you work'
      when 'negotiating' then 'has made a counteroffer'
      when 'cancelled' then 'doesn’t need this work from you any more'
      else format('has %s your proposal', new.status)
    end || format(': %s.', in_words(kobo(new.current_amount)))
  );
  return null;
end
$$;

create trigger record_offer after insert or update on brovik_sublet_offers
  for each row execute function record_offer();

create function record_sublet() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  event text := case
    when new.status <> old.status then new.status
    when new.parent_cancelled_at is not null and old.parent_cancelled_at is null then 'order_cancelled'
    when new.parent_cancelled_at is null and old.parent_cancelled_at is not null then 'order_reopened'
  end;
begin
  if event is null then
    return null;
  end if;
  perform record_deal(
    jsonb_populate_record(null::brovik_sublet_audit_events, jsonb_build_object(
      'event_type', 'sublet_' || event,
      'entity_type', 'sublet',
      'entity_id', new.id,
      'b2b_relationship_id', new.b2b_relationship_id,
      'sublet_offer_id', new.offer_id,
      'sublet_id', new.id,
      'parent_order_id', new.parent_order_id,
      'party_a_uid', new.origin_business_uid,
      'party_b_uid', new.receiving_business_uid,
      'from_status', old.status,
      'to_status', new.status
    )),
    headed_by(new.garment_type, 'Sublet ' || replace(event, '_', ' ')),
    format(
      case event
        when 'cancelled' then 'has cancelled %s.'
        when 'order_cancelled' then
          'has cancelled the order of %s. Agree on what is done and owed before you go on with it.'
        when 'order_reopened' then 'has taken up the order of %s again. The work goes on.'
        else 'has moved %s to “%s”.'
      end,
      new.id, replace(event, '_', ' ')
    )
  );
  return null;
end
$$;

create trigger record_sublet after update on brovik_sublets
  for each row execute function record_sublet();

create function record_progress() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  sublet brovik_sublets;
begin
  select * into sublet from brovik_sublets where id = new.sublet_id;
  perform record_deal(
    jsonb_populate_record(null::brovik_sublet_audit_events, jsonb_build_object(
      'event_type', 'sublet_progress_added',
      'entity_type', 'progress',
      'entity_id', new.id,
      'b2b_relationship_id', sublet.b2b_relationship_id,
      'sublet_offer_id', sublet.offer_id,
      'sublet_id', sublet.id,
      'parent_order_id', sublet.parent_order_id,
      'party_a_uid', sublet.origin_business_uid,
      'party_b_uid', sublet.receiving_business_uid
    )),
    headed_by(sublet.garment_type, 'Sublet progress'),
    format('has added to the progress of %s.', sublet.id)
  );
  return null;
end
$$;

create trigger record_progress after insert on brovik_sublet_progress
  for each row execute function record_progress();

create function brovik_mark_sublet_notification_read(p_notification_id text, p_business_uid text)
returns jsonb
language sql security definer set search_path = public as $$
  update brovik_sublet_notifications notice set read_at = coalesce(read_at, now())
  where id = p_notification_id and recipient_business_uid = caller_uid()
    and p_business_uid = caller_uid()
  returning to_jsonb(notice)
$$;

create function brovik_resolve_sublet_notification(p_notification_id text, p_business_uid text)
returns jsonb
language sql security definer set search_path = public as $$
  update brovik_sublet_notifications notice
  set read_at = coalesce(read_at, now()), resolved_at = coalesce(resolved_at, now())
  where id = p_notification_id and recipient_business_uid = caller_uid()
    and p_business_uid = caller_uid()
  returning to_jsonb(notice)
$$;
