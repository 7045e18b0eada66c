update ov_conversation_members member set archived = true
from ov_conversations conversation, ov_chat_settings settings
where conversation.id = member.conversation_id
  and settings.archived
  and settings.owner_uid = member.user_id
  and conversation_key
    = least(owner_uid, contact_uid) || '_' || greatest(owner_uid, contact_uid);
