import { router } from 'expo-router';

import { inbox } from '@/navigation/inbox';
import { Button } from '@/ui/Button';
import type { ListStatusProps } from '@/ui/ListStatus';
import type { RowChoice, RowFilter } from '../visibleRows';

type Empty = ListStatusProps<unknown>['empty'];

const words: Record<RowFilter, Empty> = {
  all: {
    icon: 'chatbubbles-outline',
    title: 'No conversations yet',
    note: 'Send a message to a contact to start',
  },
  unread: { icon: 'checkmark-done', title: 'No unread messages' },
  groups: { icon: 'people-outline', title: 'No groups yet' },
};

/** On a new phone, which has none before the server has answered. */
export function notListedYet(hasNetwork: boolean, hasLostAccess: boolean): Empty {
  if (hasLostAccess) {
    return {
      icon: 'cloud-offline-outline',
      title: 'Online access has ended',
      note: 'Your conversations appear here once it is restored',
    };
  }
  return {
    icon: 'cloud-offline-outline',
    title: hasNetwork ? 'Connecting to Orvanta…' : 'No internet connection',
    note: 'Your conversations appear here as soon as Orvanta can be reached',
  };
}

function addContact(): void {
  inbox.leave({ pendingOpenContacts: true, pendingAddContact: true });
  router.navigate('/(tabs)/comms');
}

/** What the list says without rows. `showArchived` is undefined if there are none. */
export function emptyWords(
  { text, filter, isChoosing }: Pick<RowChoice, 'text' | 'filter' | 'isChoosing'>,
  showArchived?: () => void,
): Empty {
  if (text) {
    const note = 'This finds chats by their names. To find words, open a chat and search there.';
    const title = `Nothing matches “${text}”`;
    return { icon: 'search', title, note: isChoosing ? undefined : note };
  }
  if (isChoosing) {
    return {
      icon: 'people-outline',
      title: 'No contacts yet',
      note: 'People whom you add as contacts appear here',
      children: <Button label="Add contact" onPress={addContact} />,
    };
  }
  if (filter !== 'all' || !showArchived) return words[filter];
  return {
    icon: 'archive-outline',
    title: 'All conversations are archived',
    children: <Button label="Show archived" onPress={showArchived} />,
  };
}
