/*
 * Draws finished works as cards in a list of two columns, with the header and status scrolling
 * along on top. The grid knows nothing about its rows: callers say how to key and draw one, so
 * plain works and works with ratings both fit. WorkCard is the usual content of a cell, and its
 * caller decides what stands beside the date.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';

import { SteadyList } from '@/ui/SteadyList';
import { ownDirection, Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing } from '@/ui/theme';
import type { BrovikCatalogItem } from '../../records/showcase/catalogue';
import { formatDayMonthYear } from '../../records/work/orderDates';
import { coverOf, garmentOfWork } from '../works';
import { GarmentCover } from './GarmentCover';

/**
 * Row is inferred from rows, so keyOf and children get the caller's own type without casts.
 */
interface WorksGridProps<Row> {
  rows: readonly Row[];
  /** Scrolls with the works. */
  header: ReactElement;
  /** Above the works: how they are. */
  status: ReactElement;
  /**
   * This and refreshing are not named by the grid but reach the list through the rest props.
   */
  onRefresh: () => void;
  refreshing: boolean;
  /**
   * Keys must differ between rows and stay with their row, since the list tells its items apart by
   * them.
   */
  keyOf: (row: Row) => string;
  children: (row: Row) => ReactElement;
}

/** Finished works, two to a row. */
export const WorksGrid = <Row,>({
  rows,
  header,
  status,
  keyOf,
  children: draw,
  ...list
}: WorksGridProps<Row>) => (
  <SteadyList
    {...list}
    data={rows}
    numColumns={2}
    keyExtractor={keyOf}
    renderItem={({ item, index }) => (
      <View style={[styles.cell, index % 2 ? styles.right : styles.left]}>{draw(item)}</View>
    )}
    ListHeaderComponent={
      <>
        {header}
        {status}
      </>
    }
    keyboardShouldPersistTaps="handled"
    contentContainerStyle={styles.list}
  />
);

interface WorkCardProps {
  work: BrovikCatalogItem;
  /** Beside the date. */
  aside: ReactElement;
  /** Below the garment. */
  note?: string;
  onPress: () => void;
}

/**
 * The note follows the garment after a dot, and a missing or empty one leaves no dot behind. Long
 * titles are cut to one line, which helps cards in a row keep the same height.
 */
export function WorkCard({ work, aside, note, onPress }: WorkCardProps) {
  return (
    <Touchable feedback="fade" onPress={onPress} style={styles.card}>
      <GarmentCover cover={coverOf(work)} style={styles.picture} />
      <Text variant="strong" numberOfLines={1} style={ownDirection}>
        {work.jobTitle}
      </Text>
      <Text variant="note" color="mutedText" numberOfLines={1} style={ownDirection}>
        {garmentOfWork(work)}
        {note ? ` · ${note}` : ''}
      </Text>
      <View style={styles.foot}>
        <Text variant="caption" color="mutedText" numberOfLines={1} style={styles.date}>
          {formatDayMonthYear(work.completionDate) || 'Date not recorded'}
        </Text>
        {aside}
      </View>
    </Touchable>
  );
}

/**
 * Even indexes take the left padding and odd ones the right. Both add up to the gutter plus 6, so
 * the two columns are equally wide, with 12 between the cards.
 */
const styles = StyleSheet.create({
  list: { paddingBottom: spacing.large },
  cell: { flex: 1, paddingBottom: spacing.gutter },
  left: { paddingLeft: spacing.gutter, paddingRight: 6 },
  right: { paddingLeft: 6, paddingRight: spacing.gutter },
  card: { gap: 2 },
  picture: { height: 166, marginBottom: 6, borderRadius: radii.bubble },
  foot: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: spacing.tiny,
    minHeight: 20,
  },
  date: { flexGrow: 1 },
});
