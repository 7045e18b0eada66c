-- Whoever was called into a room and has answered talks there with others, too. The two may call each other.
drop index ov_calls_live_pair;
create unique index ov_calls_live_pair on ov_calls (
  least(caller_user_id, receiver_user_id), greatest(caller_user_id, receiver_user_id)
) where status in ('dialing', 'ringing')
  or status in ('connecting', 'connected') and not metadata ? 'invited_by';
