import { router } from 'expo-router';

import { inbox } from '@/navigation/inbox';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import type { IconName } from '@/ui/Icon';
import type { RowChoice, RowFilter } from '../visibleRows';

interface Words {
  icon: IconName;
  title: string;
  note?: string;
}

const words: Record<RowFilter, Words> = {
  all: {
    icon: 'chatbubbles-outline',
    title: 'No conversations yet',
    note: 'Send a message to a contact to start',
  },
  unread: { icon: 'checkmark-done', title: 'No unread messages' },
  groups: { icon: 'people-outline', title: 'No groups yet' },
};

interface NoRowsProps extends Pick<RowChoice, 'text' | 'filter' | 'isChoosing'> {
  /** Undefined if there are none. */
  onShowArchived?: () => void;
}

export function NoRows({ text, filter, isChoosing, onShowArchived }: NoRowsProps) {
  if (text) return <EmptyState icon="search" title={`Nothing matches “${text}”`} />;
  if (isChoosing) return <NoContacts />;
  if (filter !== 'all' || !onShowArchived) return <EmptyState {...words[filter]} />;
  return (
    <EmptyState icon="archive-outline" title="All conversations are archived">
      <Button label="Show archived" onPress={onShowArchived} />
    </EmptyState>
  );
}

function NoContacts() {
  const addContact = () => {
    inbox.leave({ pendingOpenContacts: true, pendingAddContact: true });
    router.navigate('/(tabs)/comms');
  };
  return (
    <EmptyState
      icon="people-outline"
      title="No contacts yet"
      note="People whom you add as contacts appear here"
    >
      <Button label="Add contact" onPress={addContact} />
    </EmptyState>
  );
}
