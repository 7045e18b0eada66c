import { useIsSeen } from '@/navigation/IsShown';
import { isActivePresence, useContactPresence } from '../../presence/contactPresence';
import { PersonAvatar, type PersonAvatarProps } from './PersonAvatar';

interface PresentAvatarProps extends PersonAvatarProps {
  /** False in a list's rows out of view: nobody asks for the presence then. */
  isInView?: boolean;
}

/** A person's picture with a dot, green while online. */
export function PresentAvatar({ isInView = true, ...person }: PresentAvatarProps) {
  const isSeen = useIsSeen();
  const presence = useContactPresence(isSeen && isInView ? person.uid : '');
  return <PersonAvatar {...person} presence={isActivePresence(presence) ? 'online' : 'offline'} />;
}
