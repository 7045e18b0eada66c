import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { spacing, useColors } from '@/ui/theme';
import { useKeyboardShown } from '@/ui/useKeyboardShown';
import { composerLocked } from '../..';
import { useChat, useChatScreen } from '../chatContext';
import { useIsSlow } from '../useIsSlow';
import { Composer, type ComposerHandle } from './Composer';
import { PartedNote } from './PartedNote';
import { ParticipationCard } from './ParticipationCard';
import { ReplyPreview } from './ReplyPreview';

interface ChatFooterProps {
  composer: Ref<ComposerHandle>;
  onLeave: () => void;
}

/** The composer, or the reason why nobody can write here. */
export function ChatFooter({ composer, onLeave }: ChatFooterProps) {
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  // The open keyboard covers the phone's navigation bar.
  const isKeyboardShown = useKeyboardShown();
  const isLocked = useChat((state, chat) => composerLocked(chat, state));
  // Don't flash the locked card: the membership usually arrives within a moment.
  const isChecked = useChat((state) => state.membershipChecked);
  const isSlow = useIsSlow();
  const { isGroup } = useChatScreen().chat;
  return (
    <View
      style={[
        styles.footer,
        { backgroundColor: colors.bar, borderTopColor: colors.border },
        { paddingBottom: Math.max(spacing.small, isKeyboardShown ? 0 : bottom) },
      ]}
    >
      {isLocked && (isChecked || isSlow) ? (
        <ParticipationCard onLeave={onLeave} />
      ) : (
        <>
          {!isGroup && <PartedNote />}
          <ReplyPreview />
          <Composer ref={composer} />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // Above a small phone's keyboard the field gives way, so that the buttons below it stay in sight.
  footer: {
    flexShrink: 1,
    paddingTop: spacing.small,
    paddingHorizontal: spacing.small,
    borderTopWidth: 1,
  },
});
