create policy "people record their own invitations" on orvanta_invitations
  for insert with check (inviter_uid = (select session_user_id()));

-- An insert answers with the new row.
create policy "people see their own invitations" on orvanta_invitations
  for select using (inviter_uid = (select session_user_id()));

grant insert (
  id, inviter_uid, inviter_name, inviter_photo, referral_code, invite_link, business_card_id,
  business_card_version, channel, metadata
) on orvanta_invitations to anon;
