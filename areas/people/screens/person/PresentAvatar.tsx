import { useIsSeen } from '@/navigation/IsShown';
import { isActivePresence, useContactPresence } from '../../presence/contactPresence';
import { PersonAvatar, type PersonAvatarProps } from './PersonAvatar';
import { useSettled } from './useSettled';

interface PresentAvatarProps extends PersonAvatarProps {
  /** For long lists: whether the row is in view. The presence is loaded once it stays there. */
  isInView?: boolean;
}

const settleDelay = 300;

/** A person's picture with a dot, green while online. */
export function PresentAvatar({ isInView, ...person }: PresentAvatarProps) {
  const isSeen = useIsSeen();
  const settledId = useSettled(person.uid, isInView === undefined ? 0 : settleDelay);
  const presence = useContactPresence(isSeen && isInView !== false ? settledId : '');
  return <PersonAvatar {...person} presence={isActivePresence(presence) ? 'online' : 'offline'} />;
}
