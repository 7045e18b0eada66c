/*
 * Turns a fact into a list row: the label in capitals as the title, the lines below it, then the
 * device ID if there is one, then any children. A live fact gets a mint icon tile, any other a
 * slate one.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { Fact } from '../../users/userFacts';

interface FactRowProps extends Fact {
  icon: IconName;
  /** A line above. For every row but the first. */
  separator: boolean;
  trailing?: ReactNode;
  /** Below the text. */
  children?: ReactNode;
}

/**
 * What isn't named here, such as separator and trailing, goes on to ListRow through the rest
 * props. A property added to Fact would get there too unless it is taken out first.
 */
export const FactRow = ({
  icon,
  label,
  lines,
  deviceId,
  isLive,
  children,
  ...row
}: FactRowProps) => (
  <ListRow
    {...row}
    inset
    title={label.toUpperCase()}
    leading={<IconTile icon={icon} tint={isLive ? 'mint' : 'slate'} />}
  >
    {lines.map((line, index) => (
      <Text key={index} selectable variant="note" color="mutedText" style={styles.line}>
        {line}
      </Text>
    ))}
    {deviceId && (
      <Text selectable variant="note" color="mutedText" numberOfLines={1} ellipsizeMode="middle">
        Device ID: {deviceId}
      </Text>
    )}
    {children}
  </ListRow>
);

/**
 * Keeps the lines a little away from what stands at the right end of the row.
 */
const styles = StyleSheet.create({ line: { marginRight: spacing.small } });
