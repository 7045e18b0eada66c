import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import { Banner } from '@/ui/Banner';
import { spacing } from '@/ui/theme';
import { useChat, useChatScreen } from '../chatContext';
import { chatName } from '../header/chatName';
import { useIsSlow } from '../useIsSlow';

/** On a new phone, earlier messages open only with the keys that the other person's phone hands on. */
export function UnreadableNotice() {
  const { chat } = useChatScreen();
  const messages = useChat((state) => state.visibleMessages);
  // Groups keep what was written before somebody joined to themselves. Not looked for at each typed letter.
  const hasUnreadable = useMemo(
    () => !chat.isGroup && messages.some(({ text }) => isUnavailableLocalText(text ?? '')),
    [chat, messages],
  );
  // The keys are often found a moment after the messages.
  const isSlow = useIsSlow();
  if (!hasUnreadable || !isSlow) return null;
  const name = chatName(chat.conversation);
  return (
    <View style={styles.notice}>
      <Banner
        kind="info"
        message={`Some messages can’t be read on this phone yet. They open once ${name} is online, or when you import your backup in Settings.`}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { paddingHorizontal: spacing.gutter, paddingVertical: spacing.small },
});
