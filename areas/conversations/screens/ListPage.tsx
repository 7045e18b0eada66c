/*
 * Lays out the list page: tools on top, rows below, and above them a floating button or the studio
 * for groups. Which of these appear depends on the session, which the parts share, so a change
 * made in the tools reaches the rows and the button without passing through this component's
 * props.
 */
import type { Ref } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';

import { RestoreAccessLine } from '@/areas/account/screens/RestoreAccessLine';
import { lazyPage } from '@/navigation/lazyPage';
import { FloatingButton } from '@/ui/FloatingButton';
import { ListTools } from './ListTools';
import type { MessagesSession } from './messagesSession';
import { RowList } from './RowList';
import { useMessages } from './useMessages';

/**
 * The studio's code is loaded only when the page is first rendered, which `isStudioOpen` controls
 * below.
 */
const StudioPage = lazyPage(
  async () => (await import('@/areas/groups/screens/studio/StudioPage')).StudioPage,
);

interface ListPageProps {
  session: MessagesSession;
  hasHeader: boolean;
  searchRef: Ref<TextInput>;
}

export function ListPage({ session, hasHeader, searchRef }: ListPageProps) {
  // While a contact is being chosen, neither floating button is shown. Otherwise the filter
  // decides: "groups" offers a new group, the other filters a new message.
  const isChoosing = useMessages(session, (state) => state.isChoosing);
  const isForGroups = useMessages(session, (state) => state.filter === 'groups');
  const isStudioOpen = useMessages(session, (state) => state.isStudioOpen);
  return (
    <View style={styles.page}>
      <RestoreAccessLine />
      <ListTools session={session} hasHeader={hasHeader} searchRef={searchRef} />
      <View style={styles.page}>
        <RowList session={session} />
      </View>
      {!isChoosing && isForGroups && (
        <FloatingButton icon="people-outline" label="New group" onPress={session.openStudio} />
      )}
      {!isChoosing && !isForGroups && (
        <FloatingButton
          icon="create-outline"
          label="New message"
          onPress={() => session.setChoosing(true)}
        />
      )}
      {isStudioOpen && (
        <StudioPage
          me={session.list.owner}
          onClose={() => session.set({ isStudioOpen: false })}
          onFounded={session.openFounded}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
});
