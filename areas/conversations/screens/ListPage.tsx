import type { Ref } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';

import { FloatingButton } from '@/ui/FloatingButton';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { ListTools } from './ListTools';
import type { MessagesSession } from './messagesSession';
import { RowList } from './RowList';
import { useMessages } from './useMessages';

interface ListPageProps {
  session: MessagesSession;
  hasHeader: boolean;
  searchRef: Ref<TextInput>;
}

export function ListPage({ session, hasHeader, searchRef }: ListPageProps) {
  const isChoosing = useMessages(session, (state) => state.isChoosing);
  const isForGroups = useMessages(session, (state) => state.filter === 'groups');
  const isStudioOpen = useMessages(session, (state) => state.isStudioOpen);
  return (
    <View style={styles.page}>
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
      <Sheet
        visible={isStudioOpen}
        title="Create Group"
        onClose={() => session.set({ isStudioOpen: false })}
      >
        <Text color="mutedText">Creating groups comes with a later version.</Text>
      </Sheet>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
});
