import { useContext } from 'react';

import { IsShown } from '@/navigation/IsShown';
import { isActivePresence, useContactPresence } from '../../presence/contactPresence';
import { PersonAvatar, type PersonAvatarProps } from './PersonAvatar';
import { useSettled } from './useSettled';

interface PresentAvatarProps extends PersonAvatarProps {
  /** In a long list: a row that flies by is gone before anybody could read its dot. */
  isInList?: boolean;
}

const settleTime = 300;

/** A person's picture with a dot that is green while the person is there. */
export function PresentAvatar({ isInList = false, ...person }: PresentAvatarProps) {
  const isShown = useContext(IsShown);
  const settledId = useSettled(person.uid, isInList ? settleTime : 0);
  const presence = useContactPresence(isShown ? settledId : '');
  return <PersonAvatar {...person} presence={isActivePresence(presence) ? 'online' : 'offline'} />;
}
