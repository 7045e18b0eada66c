create policy "verification staff see the profiles" on wallet_verification_profiles
  for select using ((select has_staff_role('super_admin', 'verification_admin')));

create policy "they decide in their own name" on wallet_verification_profiles
  for update using ((select has_staff_role('super_admin', 'verification_admin')))
  with check (
    (select session_user_id()) = case "commandCenterStatus"
      when 'approved' then "approvedByUid"
      when 'rejected' then "rejectedByUid"
      when 'held' then "heldByUid"
    end
  );

-- What the bank has said is not theirs to change.
revoke update on wallet_verification_profiles from anon, authenticated;

grant update (
  "commandCenterStatus", "approvedByUid", "approvalNote", "approvedAt", "rejectedByUid",
  "rejectionReason", "rejectedAt", "heldByUid", "holdReason", "heldAt", "updatedAt", updated_at,
  metadata
) on wallet_verification_profiles to anon;

alter publication supabase_realtime add table wallet_verification_profiles;
