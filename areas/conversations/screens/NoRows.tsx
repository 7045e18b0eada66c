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

type NoRowsProps = Pick<RowChoice, 'text' | 'filter' | 'isChoosing'>;

export function NoRows({ text, filter, isChoosing }: NoRowsProps) {
  if (text) return <EmptyState icon="search" title={`Nothing matches “${text}”`} />;
  return isChoosing ? <NoContacts /> : <EmptyState {...words[filter]} />;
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
