-- What new rules ask of each business, as the app gets it.
create view kelbo_shown_policy_updates as
select business_id, policy_version, jsonb_build_object(
  'id', id, 'draft_id', draft_id, 'title', title, 'policy_version', policy_version,
  'status', status, 'request_message', request_message, 'summary', summary,
  'decision_reason', decision_reason, 'revision', revision, 'answers', answers,
  'requirements', requirements, 'submitted_at', submitted_at,
  'evidence', coalesce((
    select jsonb_agg(jsonb_build_object(
      'id', evidence.id, 'slot', slot, 'original_name', original_name, 'mime_type', mime_type,
      'byte_size', byte_size, 'upload_state', 'received_unreviewed'
    ) order by evidence.created_at)
    from kelbo_registration_evidence evidence
    where registration_id = draft_id and slot like 'policy!_%' escape '!'
  ), '[]')
) as shown
from kelbo_policy_updates join kelbo_policies on version = policy_version;

-- Only the server asks it.
revoke all on kelbo_shown_policy_updates from anon, authenticated;
