/*
 * Shows a side discussion of a group, with its messages above a composer. The outer component
 * tidies the route parameters and adds the signed-in person's id; the inner one creates a single
 * seclusion object from them. The list, the close button and the composer all work on that object,
 * and its stores trigger the rendering. The messages are opened in an effect after the first
 * render.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useLeave } from '@/navigation/useLeave';
import { useAppStore } from '@/store/appStore';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ListStatus } from '@/ui/ListStatus';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { openSeclusion } from '../seclusion/openSeclusion';
import { SeclusionBubble } from './seclusion/SeclusionBubble';
import { SeclusionComposer } from './seclusion/SeclusionComposer';

export function GroupSeclusionScreen() {
  const me = useAppStore((state) => state.user?.ovUserId ?? '');
  // Route parameters are text, so `canClose` holds only for exactly '1'; 'true' or a missing value
  // hides the close button.
  const params = useLocalSearchParams<{
    sessionId?: string;
    parentConversationId?: string;
    title?: string;
    canClose?: string;
  }>();
  const sessionId = params.sessionId?.trim() ?? '';
  // The key joins person and session because `Discussion` creates its seclusion only once. Without
  // it, a change of either would leave the earlier discussion on the screen.
  return (
    <Discussion
      key={`${me} ${sessionId}`}
      me={me}
      sessionId={sessionId}
      group={params.parentConversationId?.trim() ?? ''}
      title={params.title?.trim() || 'Seclusion Discussion'}
      canClose={params.canClose === '1'}
    />
  );
}

interface DiscussionProps {
  me: string;
  sessionId: string;
  group: string;
  title: string;
  canClose: boolean;
}

function Discussion({ me, sessionId, group, title, canClose }: DiscussionProps) {
  // The function form creates the object on mount and not on every render. Later changes of the
  // props don't reach it.
  const [seclusion] = useState(() => openSeclusion(me, sessionId, group));
  // The arrow function returns what `open` gives, and React calls that as the cleanup on unmount.
  useEffect(() => seclusion.messages.open(), [seclusion]);
  // Once this is true the close button goes away, even for someone who may close the discussion.
  const { closed } = useStore(seclusion.store);
  // Selects the rows alone, so other changes in the message store don't cause a render through
  // this line.
  const messages = useStore(seclusion.messages.store, ({ rows }) => rows);
  const leave = useLeave();
  // The screen doesn't scroll because the list does so itself. The list is inverted: the first of
  // `messages` is drawn at the bottom, next to the composer. It is mounted only when there is at
  // least one message.
  return (
    <Screen
      scrolls={false}
      header={
        <>
          <ScreenHeader title={title} onBack={leave}>
            {canClose && !closed && (
              <IconButton
                icon="close-circle-outline"
                label="Close the discussion"
                color="dangerText"
                onPress={seclusion.end}
              />
            )}
          </ScreenHeader>
          <View style={styles.notice}>
            <Icon name="shield-checkmark-outline" size={20} color="accent" />
            <View style={styles.words}>
              <Text variant="label" color="softText">
                Private branch · excluded members cannot see this discussion
              </Text>
              <Text variant="caption" color="mutedText">
                This is a separate encrypted discussion. It does not create hidden holes in the
                ordinary Group timeline.
              </Text>
            </View>
          </View>
        </>
      }
      footer={<SeclusionComposer seclusion={seclusion} />}
    >
      <ListStatus
        list={seclusion.messages}
        empty={{ icon: 'lock-closed', title: 'No messages yet' }}
      />
      {messages.length > 0 && (
        <FlatList
          inverted
          data={messages}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <SeclusionBubble message={item} />}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.list}
        />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    gap: spacing.snug,
    paddingHorizontal: spacing.gutter,
    paddingBottom: spacing.snug,
  },
  words: { flex: 1 },
  list: { gap: spacing.small, paddingHorizontal: spacing.snug, paddingVertical: spacing.small },
});
