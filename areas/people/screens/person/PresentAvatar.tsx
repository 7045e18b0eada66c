import { useIsSeen } from '@/ui/IsShown';
import {
  type ContactPresence,
  isActivePresence,
  useContactPresence,
} from '../../presence/contactPresence';
import { PersonAvatar, type PersonAvatarProps } from './PersonAvatar';
import { useSettled } from './useSettled';

interface PresentAvatarProps extends PersonAvatarProps {
  /** For long lists: whether the row is in view. The presence is loaded once it stays there. */
  isInView?: boolean;
}

const settleDelay = 300;

/** A person's presence while the component can be seen. */
export function useSeenPresence(uid: string, isInView?: boolean): ContactPresence | null {
  const isSeen = useIsSeen();
  const settledId = useSettled(uid, isInView === undefined ? 0 : settleDelay);
  return useContactPresence(isSeen && isInView !== false ? settledId : '');
}

/** A person's picture with a dot, green while online. */
export function PresentAvatar({ isInView, ...person }: PresentAvatarProps) {
  const presence = useSeenPresence(person.uid, isInView);
  return <PersonAvatar {...person} presence={isActivePresence(presence) ? 'online' : 'offline'} />;
}
