-- Whoever leaves a group leaves its private discussions for good.
delete from ov_seclusion_participants participant using ov_seclusions seclusion
where seclusion.id = seclusion_id and not exists (
  select from ov_conversation_members member
  where member.conversation_id = seclusion.conversation_id and member.user_id = participant.user_id
    and member_status = 'active' and joined_at <= seclusion.created_at
);
