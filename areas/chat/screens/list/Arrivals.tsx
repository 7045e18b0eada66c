import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { compactMessagePreview } from '@/areas/richText';
import { Text } from '@/ui/Text';
import { senderNameOf } from '../..';
import { isFromOther } from '../../messages/firstUnread';
import { useChat, useChatScreen } from '../chatContext';

/** Has screen readers read out what others write while the chat is open. */
export function Arrivals() {
  const { chat } = useChatScreen();
  const newest = useChat(({ messages }) => messages.at(-1));
  const isLoaded = useChat(({ newestChecked }) => newestChecked);
  /** What was there when the chat opened is no news. */
  const [firstId, setFirstId] = useState<string>();
  if (isLoaded && firstId === undefined) setFirstId(newest?.id ?? '');
  const isNew = isLoaded && newest && newest.id !== firstId && isFromOther(chat.me, newest);
  return (
    <View accessibilityLiveRegion="polite" style={styles.unseen}>
      {isNew && (
        // The key has the same words read out again.
        <Text key={newest.id}>
          {senderNameOf(chat, newest)}: {compactMessagePreview(newest)}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // Screen readers ignore what is wholly transparent.
  unseen: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0.01 },
});
