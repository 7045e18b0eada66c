import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '../Icon';
import { ownDirection, Text } from '../Text';
import { sizes, spacing, useColors } from '../theme';

interface WorkplaceBarProps {
  icon: IconName;
  name: string;
  note?: string;
  /** At most two icon buttons. */
  children?: ReactNode;
}

/** Below a module's header: in which of its places one is working. */
export function WorkplaceBar({ icon, name, note, children }: WorkplaceBarProps) {
  const colors = useColors();
  return (
    <View style={[styles.bar, { borderColor: colors.border }]}>
      <Icon name={icon} size={18} color="mutedText" />
      <Text variant="label" color="softText" numberOfLines={1} style={[ownDirection, styles.name]}>
        {name}
      </Text>
      <Text variant="caption" color="mutedText" numberOfLines={1} style={styles.note}>
        {note}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
    borderBottomWidth: 1,
  },
  name: { flexShrink: 1 },
  note: { flex: 1 },
});
