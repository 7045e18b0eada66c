import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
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
import { useChat, useChatScreen } from '../chatContext';

interface BulkAction {
  label: string;
  icon: IconName;
  color?: keyof Colors;
  run: (chat: ChatSession) => Promise<void>;
}

const actions: BulkAction[] = [
  { label: 'Forward', icon: 'arrow-redo-outline', run: handleBulkForward },
  { label: 'Star', icon: 'star-outline', run: handleBulkStar },
  { label: 'Copy', icon: 'copy-outline', run: handleBulkCopy },
  { label: 'Save', icon: 'bookmark-outline', run: handleBulkSave },
  { label: 'Delete', icon: 'trash-outline', color: 'dangerText', run: handleBulkDelete },
];

/** Acts on all selected messages. It stays until the selection ends. */
export function SelectionBar() {
  const colors = useColors();
  const { chat } = useChatScreen();
  const count = useChat((state) => state.selectedMessageIds.length);
  if (!count) return null;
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
          onPress={() => void run(chat).catch((error) => brovikAlertAlert(label, reasonOf(error)))}
          style={styles.action}
        />
      ))}
      <IconButton icon="close" label="End selection" onPress={() => clearSelection(chat)} />
    </View>
  );
}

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
