import type { LocalContact } from '@/lib/contacts/localContacts';
import { EmptyState } from '../ui/EmptyState';
import { Screen } from '../ui/Screen';
import { ScreenHeader } from '../ui/ScreenHeader';

/** What the Chat tab gives to its Messages section; the route gives nothing. */
export interface MessagesScreenProps {
  /** Leaves the tab bar alone. */
  embedded?: boolean;
  hideHeader?: boolean;
  /** Someone whose chat is to open, once. */
  initialContact?: LocalContact | null;
  onInitialContactConsumed?: () => void;
  // Each change to a value other than 0 asks for one thing.
  focusSearchSignal?: number;
  openArchivedSignal?: number;
  openGroupSignal?: number;
}

export function MessagesScreen({ hideHeader = false }: MessagesScreenProps) {
  const list = (
    <EmptyState
      icon="chatbubbles-outline"
      title="No conversations yet"
      note="Messages come with a later version."
    />
  );
  if (hideHeader) return list;
  return (
    <Screen aboveTabs scrolls={false} header={<ScreenHeader title="Messages" />}>
      {list}
    </Screen>
  );
}
