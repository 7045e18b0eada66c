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
      <View style={styles.words}>
        <Text variant="label" color="softText" numberOfLines={1} style={ownDirection}>
          {name}
        </Text>
        <Text variant="caption" color="mutedText" numberOfLines={1}>
          {note}
        </Text>
      </View>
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
  // The note goes below the name where both don't fit beside each other.
  words: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: spacing.small,
  },
});
