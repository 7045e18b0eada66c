/*
 * Tells a group member why the composer is missing: there is no connection, the membership is
 * still being checked, or participation is locked. The words depend on all three inputs, while the
 * icon and background follow the membership check alone.
 */
import { StyleSheet, View } from 'react-native';

import { useOnlineAccess } from '@/server/access';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { handleDeleteLocalGroup, participationLockText } from '../..';
import { useChat, useChatScreen } from '../chatContext';

/** Replaces the composer in a group where this person can't write. */
export function ParticipationCard({ onLeave }: { onLeave: () => void }) {
  const colors = useColors();
  const { chat } = useChatScreen();
  const isOnline = useOnlineAccess();
  const isChecked = useChat((state) => state.membershipChecked);
  // Read through a selector, so the card follows changes in the chat's state.
  const lockText = useChat((state, chat) => participationLockText(chat, state));
  // The lock text is passed in each case but used only in the last one.
  const { title, text } = wordsFor(isOnline, isChecked, lockText);
  return (
    <View style={[styles.card, { backgroundColor: isChecked ? colors.dangerSoft : colors.raised }]}>
      <Icon name={isChecked ? 'lock-closed' : 'hourglass-outline'} size={20} color="softText" />
      <View style={styles.words}>
        <Text variant="label">{title}</Text>
        <Text variant="note" color="softText">
          {text}
        </Text>
        {isOnline && isChecked && (
          <Button
            compact
            kind="danger"
            label="Delete from my device"
            onPress={() => handleDeleteLocalGroup(chat, onLeave)}
            style={styles.button}
          />
        )}
      </View>
    </View>
  );
}

/**
 * The order matters: being offline comes first, because the membership can't be refreshed then,
 * and the lock is stated only after a check. Deleting the group from the device is likewise
 * offered only when online and checked.
 */
function wordsFor(isOnline: boolean, isChecked: boolean, lockText: string) {
  if (!isOnline) {
    return { title: 'Group information', text: 'Connect to refresh group information.' };
  }
  // Online but unconfirmed, so the text speaks of a check in progress and not of a lock.
  if (!isChecked) {
    return {
      title: 'Checking group participation…',
      text: 'Orvanta is confirming your current membership before enabling the composer.',
    };
  }
  return { title: 'Group participation locked', text: lockText };
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    padding: spacing.medium,
    borderRadius: radii.large,
  },
  words: { flex: 1, gap: 2 },
  button: { alignSelf: 'flex-start', marginTop: spacing.small },
});
