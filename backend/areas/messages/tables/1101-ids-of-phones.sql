-- Finds out whether another message of the conversation has an id already.
create index ov_messages_client_id on ov_messages (conversation_id, client_message_id)
where client_message_id <> '';
