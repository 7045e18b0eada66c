import { useIsSeen } from '@/navigation/IsShown';
import { isActivePresence, useContactPresence } from '../../presence/contactPresence';
import { PersonAvatar, type PersonAvatarProps } from './PersonAvatar';
import { useSettled } from './useSettled';

interface PresentAvatarProps extends PersonAvatarProps {
  /** For long lists: loads the presence only once the row stays in view. */
  isInList?: boolean;
}

const settleDelay = 300;

/** A person's picture with a dot, green while online. */
export function PresentAvatar({ isInList = false, ...person }: PresentAvatarProps) {
  const isSeen = useIsSeen();
  const settledId = useSettled(person.uid, isInList ? settleDelay : 0);
  const presence = useContactPresence(isSeen ? settledId : '');
  return <PersonAvatar {...person} presence={isActivePresence(presence) ? 'online' : 'offline'} />;
}
