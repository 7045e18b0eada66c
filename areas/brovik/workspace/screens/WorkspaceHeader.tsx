import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { sizes, spacing, useColors } from '@/ui/theme';
import { frame, leaveTab } from '../frame';
import { useRoomScreens } from './roomScreens';
import { useSlice, useWorkspace } from './useWorkspace';

/** Says on which side one is. A business's invoices have the whole screen. */
export function WorkspaceHeader() {
  const workspace = useWorkspace();
  const colors = useColors();
  const rooms = useRoomScreens();
  const isBusiness = useSlice(frame, ({ workspaceMode }) => workspaceMode === 'business');
  const activeTab = useSlice(frame, (now) => now.activeTab);
  if (isBusiness && activeTab === 'invoices') return null;
  const Bell = rooms.find(({ bell }) => bell)?.bell;
  return (
    <View style={[styles.header, { borderColor: colors.border }]}>
      <Icon name="cut-outline" size={18} color="mutedText" />
      <Text variant="label" color="softText" numberOfLines={1} accessibilityRole="header">
        {isBusiness ? 'Brovik Manager' : 'My Tailoring'}
      </Text>
      <Text variant="caption" color="mutedText" numberOfLines={1} style={styles.side}>
        {isBusiness ? 'Tailoring ERP System' : 'Individual Account'}
      </Text>
      {isBusiness && Bell && <Bell />}
      <IconButton
        icon="chevron-back"
        size={20}
        label={activeTab === 'dashboard' ? 'Choose a side' : 'Home'}
        onPress={() => leaveTab(workspace)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
    borderBottomWidth: 1,
  },
  side: { flex: 1 },
});
