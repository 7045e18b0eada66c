/*
 * Offers actions on the selected messages for as long as at least one is selected. The buttons are
 * drawn from the `actions` table and run through `perform`, which turns a failure into an alert.
 * Deleting takes a detour: `deleteSelected` may ask first and then starts the real work through
 * `perform` again.
 */
import { StyleSheet, View } from 'react-native';

import { askFirst } from '@/areas/people/screens/contactAlerts';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useBack } from '@/navigation/useBack';
import { reasonOf } from '@/server/requestErrors';
import { type IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { type Colors, sizes, spacing, useColors } from '@/ui/theme';
import {
  type ChatSession,
  clearSelection,
  handleBulkCopy,
  handleBulkDelete,
  handleBulkForward,
  handleBulkSave,
  handleBulkStar,
} from '../..';
import { selectedMessages } from '../../actions/selection';
import { useChat, useChatScreen } from '../chatContext';

interface BulkAction {
  label: string;
  icon: IconName;
  color?: keyof Colors;
  /**
   * Expected to reject on failure, as `perform` reports only what it can catch.
   */
  run: (chat: ChatSession) => Promise<void>;
}

/**
 * `label` is the button's key, the start of its spoken label and the title of its alert, so each
 * has to be unique.
 */
const actions: BulkAction[] = [
  { label: 'Forward', icon: 'arrow-redo-outline', run: handleBulkForward },
  { label: 'Star', icon: 'star-outline', run: handleBulkStar },
  { label: 'Copy', icon: 'copy-outline', run: handleBulkCopy },
  { label: 'Save', icon: 'bookmark-outline', run: handleBulkSave },
  { label: 'Delete', icon: 'trash-outline', color: 'dangerText', run: deleteSelected },
];

/** Asks first where others would lose something too. */
async function deleteSelected(chat: ChatSession): Promise<void> {
  const messages = selectedMessages(chat);
  const own = messages.filter(({ sender }) => sender === chat.me).length;
  // With none of one's own among them, nothing is deleted for others and no question is asked.
  if (!own) return handleBulkDelete(chat);
  // Added only for a mixed selection. With 1 of 3 one's own, the title asks about "3 messages" and
  // both sentences appear; with 3 of 3 this one is left out and `trim` removes the space before
  // it.
  const others = 'Those that others wrote disappear from this phone only.';
  askFirst(
    {
      title: `Delete ${messages.length === 1 ? 'this message' : `${messages.length} messages`}?`,
      message:
        `What you wrote is deleted for everyone. ${own < messages.length ? others : ''}`.trim(),
      answer: 'Delete',
      isDestructive: true,
    },
    () => perform(chat, 'Delete', handleBulkDelete),
  );
}

/**
 * The confirmed deletion needs this too: by the time one answers, the promise of `deleteSelected`
 * has already settled, and its `catch` would miss a later failure.
 */
const perform = (chat: ChatSession, label: string, run: BulkAction['run']): void =>
  void run(chat).catch((error) => brovikAlertAlert(label, reasonOf(error)));

/** Acts on all selected messages. It stays until the selection ends. */
export function SelectionBar() {
  // Selecting the number and not the list spares a redraw when the ids change but their count
  // doesn't.
  const count = useChat((state) => state.selectedMessageIds.length);
  return count > 0 && <Bar count={count} />;
}

function Bar({ count }: { count: number }) {
  const colors = useColors();
  const { chat } = useChatScreen();
  // Called in `Bar`, which is mounted only during a selection, so at other times going back isn't
  // taken over here.
  useBack(() => clearSelection(chat));
  return (
    <View style={[styles.bar, { borderBottomColor: colors.border }]}>
      <Text variant="strong" numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.count}>
        {count} selected
      </Text>
      {actions.map(({ label, run, ...look }) => (
        <IconButton
          {...look}
          key={label}
          size={20}
          label={`${label} selected messages`}
          onPress={() => perform(chat, label, run)}
          style={styles.action}
        />
      ))}
      <IconButton icon="close" label="End selection" onPress={() => clearSelection(chat)} />
    </View>
  );
}

/**
 * The automatic margin keeps the count at the start and moves all buttons to the end.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.header,
    paddingLeft: spacing.gutter,
    borderBottomWidth: 1,
  },
  count: { flexShrink: 0, marginRight: 'auto' },
  // A large font takes the room from them, not from the count.
  action: { flexShrink: 1 },
});
