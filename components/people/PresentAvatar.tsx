import { isActivePresence, useContactPresence } from '@/lib/presence/contactPresence';
import { PersonAvatar, type PersonAvatarProps } from './PersonAvatar';
import { useSettled } from './useSettled';

const settleTime = 300;

/** A person's picture with a dot that is green while the person is there. */
export function PresentAvatar(props: PersonAvatarProps) {
  // A row that flies by is gone before anybody could read its dot: only those that stay ask.
  const presence = useContactPresence(useSettled(props.uid, settleTime));
  return <PersonAvatar {...props} presence={isActivePresence(presence) ? 'online' : 'offline'} />;
}
