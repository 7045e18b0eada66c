/*
 * Draws figures as a wrapping grid of cards. A value that equals notCounted, the words the count
 * hooks give for a refused list, is filtered out before any card is made. The length of the value
 * picks its text style: "1204" has four characters and gets the figure style, "12045" has five and
 * gets strong.
 */
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { notCounted } from '../useConsole';

interface Figure {
  /**
   * Also the React key of the tile, so two figures in one grid need different labels.
   */
  label: string;
  /** Words stand there smaller than numbers. */
  value: string;
  icon?: IconName;
}

/** Tiles, two in a row. What somebody's role doesn't count is left out. */
export const Figures = ({ figures }: { figures: Figure[] }) => (
  <View style={styles.tiles}>
    {figures
      .filter(({ value }) => value !== notCounted)
      .map(({ label, value, icon }) => (
        <Card key={label} accessible style={styles.tile}>
          <View style={styles.head}>
            <Text
              variant={value.length < 5 ? 'figure' : 'strong'}
              numberOfLines={2}
              style={styles.value}
            >
              {value}
            </Text>
            {icon && <Icon name={icon} size={20} color="mutedText" />}
          </View>
          <Text variant="note" color="mutedText">
            {label}
          </Text>
        </Card>
      ))}
  </View>
);

/**
 * Two bases of 40% fit in a row and a third would not, so it wraps; flexGrow then fills the row,
 * and a lone last tile takes its whole width.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  tile: { flexGrow: 1, flexBasis: '40%', gap: spacing.tiny },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small, minHeight: 34 },
  value: { flex: 1 },
});
