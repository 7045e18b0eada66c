create function delivery_token(message_id uuid) returns text
language sql stable as $$
  select encode(hmac(message_id::text::bytea, secret, 'sha256'), 'hex') from ov_delivery_secret
$$;

-- Everyone to notify of a message, except those who muted the chat or can't be reached by its
-- sender. Nobody, once the sender has left the group.
create function people_to_notify(message ov_messages) returns setof uuid
language sql stable as $$
  select member.user_id from ov_conversation_members member
  where conversation_id = message.conversation_id
    and member.user_id <> message.sender_user_id
    and member_status = 'active'
    and not muted
    and case
      when message.group_id is not null
      then role_in(message.group_id, message.sender_user_id) is not null
      else may_write_to(message.sender_user_id, member.user_id) and not exists (
        select from ov_chat_settings settings
        where owner_uid = member.user_id
          and contact_uid = message.sender_user_id
          and settings.muted
      )
    end
$$;
