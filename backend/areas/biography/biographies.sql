-- The claims as the app gets them. The confirmations are counted, so that none is lost or counted twice.
create view biography_claims as
select claim.id, claim.user_id, category, claim_type, statement, structured_data, verification_status,
  dispute_status, visibility, sensitive, coalesce(start_date::text, '') as start_date,
  coalesce(end_date::text, '') as end_date, withdrawn_at, created_at,
  attestation_count,
  case
    when attestation_count >= 3 then 'community_attested'
    when attestation_count > 0 then 'partially_attested'
    when is_asked then 'awaiting_attestation'
    else 'not_requested'
  end as attestation_status,
  case
    when verification_status <> 'unverified' then verification_status
    when attestation_count >= 3 then 'community_attested'
    when attestation_count > 0 then 'partially_attested'
    when is_asked then 'awaiting_attestation'
    else 'claimed'
  end as claim_state,
  case when end_date < current_date then 'historical' else 'current' end as temporal_status,
  'user' as claim_origin,
  true as requires_community_attestation
from ov_biography_claims claim
cross join lateral (
  select count(*) filter (where decision = 'yes')::int as attestation_count,
    coalesce(bool_or(decision is null), false) as is_asked
  from ov_biography_invitations where claim_id = claim.id
) attestations;

-- Whether the person may see what the owner shows to these readers.
create function is_biography_reader(person uuid, owner uuid, audience text) returns boolean
language sql stable as $$
  select person = owner
    or audience in ('public', 'orvanta_users')
    or audience = 'contacts' and relationship_refusal(person, owner) is null
$$;

create function claims_shown_to(person uuid, owner uuid) returns setof biography_claims
language sql stable as $$
  select * from biography_claims
  where user_id = owner and (
    person = owner
    or not sensitive and withdrawn_at is null and is_biography_reader(person, owner, visibility)
  )
  order by created_at
$$;

-- Whether the person may read the owner's claims apart from a biography: others only while there is one
-- that is approved for them.
create function are_claims_open_to(person uuid, owner uuid) returns boolean
language sql stable as $$
  select person = owner or exists (
    select from ov_biography_stories
    where user_id = owner and approved_at is not null and revoked_at is null
      and is_biography_reader(person, owner, disclosure_audience)
  )
$$;

create function usable_claims(owner uuid) returns setof ov_biography_claims
language sql stable as $$
  select * from ov_biography_claims
  where user_id = owner and not sensitive and withdrawn_at is null
    and dispute_status not in ('open', 'disputed', 'pending')
$$;

-- The claims that can be part of a biography for these readers.
create function claims_for_biography(owner uuid, audience text) returns setof ov_biography_claims
language sql stable as $$
  select * from usable_claims(owner) where visibility in ('public', audience)
$$;

-- Whether all claims behind a version may still be used for it. One that fewer people may see now is
-- only left out for the others.
create function has_its_sources(story ov_biography_stories) returns boolean
language sql stable as $$
  select story.source_claim_ids <@ array(
    select id from usable_claims(story.user_id)
    join ov_biography_permissions on claim_id = id and audience = story.disclosure_audience
  )
$$;

-- Whether somebody has an approved biography: "complete", or "stale" if its facts or permissions have
-- changed since, "revoked" or "incomplete".
create function mirel_status(person uuid) returns text
language sql stable as $$
  select coalesce(
    (
      select case
        when revoked_at is not null then 'revoked'
        when has_its_sources(story) then 'complete'
        else 'stale'
      end
      from ov_biography_stories story
      where user_id = person and approved_at is not null
      order by revoked_at is null desc limit 1
    ),
    'incomplete'
  )
$$;

create view biography_versions as
select id, user_id, created_at, approved_at, revoked_at, disclosure_audience, style, short_text,
  (
    select string_agg(paragraph ->> 'text', e'\n\n' order by place)
    from jsonb_array_elements(paragraphs) with ordinality as parts (paragraph, place)
  ) as full_text,
  validation_status, revision_action,
  case
    when approved_at is null then 'draft'
    when revoked_at is null then 'published'
    else 'withdrawn'
  end as status,
  approved_at is not null and revoked_at is null and not has_its_sources(story) as update_available
from ov_biography_stories story;

-- The version that the owner works on: the newest one, until it is approved. None while something
-- behind it may not be used.
create function open_biography_draft(owner uuid) returns setof ov_biography_stories
language sql stable as $$
  select newest.* from (
    select * from ov_biography_stories where user_id = owner order by created_at desc limit 1
  ) newest
  join ov_biography_stories story using (id)
  where newest.approved_at is null and has_its_sources(story)
    and newest.source_claim_ids <@ array(
      select id from claims_for_biography(owner, newest.disclosure_audience)
    )
$$;

grant select on biography_claims, biography_versions to service_role;
