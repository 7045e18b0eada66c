/*
 * Draws a table as rows of fixed-width cells inside a frame that scrolls sideways when the columns
 * need more room than the message has. Column count and widths are settled first from the widest
 * row, then each cell's content is drawn by the function passed as children. That function
 * receives the cell's own surface and inner width, which keeps this code free of any knowledge of
 * blocks.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { holdsSidewaysScroll } from '@/ui/sidewaysScroll';
import { useColors } from '@/ui/theme';
import type { OrvantaRichNode } from '../../document/records';
import { contentOf } from './contentOf';
import { legibleOn, wordsOn } from './legibleColor';
import type { Surface } from './textStyles';

interface Cell {
  surface: Surface;
  maxWidth: number;
}

interface RichTableProps extends Cell {
  table: OrvantaRichNode;
  /** Draws what a cell holds. */
  children: (nodes: readonly OrvantaRichNode[], cell: Cell) => ReactNode;
}

const columnWidth = 110;
const leastTableWidth = 220;
const leastCellWidth = 84;
const cellPadding = 8;

/**
 * Keeps the span between 1 and 8: a missing or zero colspan counts as 1, and 20 counts as 8.
 */
const spanOf = ({ attrs }: OrvantaRichNode) => Math.min(Math.max(attrs?.colspan ?? 1, 1), 8);

/** Wider than the message where its columns need it: then it scrolls by itself. */
export function RichTable({ table, surface, maxWidth, children: draw }: RichTableProps) {
  const colors = useColors();
  const rows = (table.content ?? []).map((row) => contentOf(row, 'table_row'));
  const spans = rows.map((cells) => cells.reduce((sum, cell) => sum + spanOf(cell), 0));
  // At least 1, since the cell width is divided by it and a table may have no cells.
  const columns = Math.max(1, ...spans);
  // Three columns ask for 330; in a message of 280 the frame is 280 wide and the rest is scrolled
  // to. A single column still gets 220.
  const naturalWidth = Math.max(columns * columnWidth, leastTableWidth);
  const frameWidth = Math.min(naturalWidth, Math.max(148, Math.floor(maxWidth)));
  // The first cell's border colour serves the frame, and any cell that names none.
  const firstCell = rows.find((cells) => cells.length)?.[0];
  const borderColor = firstCell?.attrs?.borderColor ?? colors.outline;
  return (
    <ScrollView
      horizontal
      nestedScrollEnabled
      showsHorizontalScrollIndicator={naturalWidth > frameWidth}
      style={[styles.frame, { width: frameWidth, borderColor }]}
    >
      <View {...(naturalWidth > frameWidth && holdsSidewaysScroll)}>
        {rows.map((cells, row) => (
          <View key={row} style={styles.row}>
            {cells.map((cell, place) => {
              // A cell spanning two of three columns gets 330 / 3 * 2 = 220, in line with the two
              // single cells above or below it.
              const width = Math.max(
                leastCellWidth,
                Math.round((naturalWidth / columns) * spanOf(cell)),
              );
              const { attrs = {} } = cell;
              const headerFill = cell.type === 'table_header' ? colors.bubbleInset : undefined;
              // Cells draw just the lines between them, because the frame draws the outer edge.
              // React Native has no double border, so that one becomes solid.
              const border = {
                borderColor: attrs.borderColor ?? borderColor,
                borderStyle: attrs.borderStyle === 'double' ? 'solid' : attrs.borderStyle,
                borderRightWidth: place < cells.length - 1 ? 1 : 0,
                borderTopWidth: row > 0 ? 1 : 0,
              };
              return (
                <View
                  key={place}
                  style={[
                    styles.cell,
                    border,
                    { width, minHeight: Math.max(attrs.minHeight ?? 40, 32) },
                    { backgroundColor: attrs.backgroundColor ?? headerFill },
                  ]}
                >
                  {draw(contentOf(cell, 'table_cell', 'table_header'), {
                    surface: surfaceOf(attrs.backgroundColor, surface),
                    maxWidth: Math.max(48, width - 2 * cellPadding),
                  })}
                </View>
              );
            })}
          </View>
        ))}
      </View>
    </ScrollView>
  );
}

/** A cell may be filled in any colour: its words stay readable. */
function surfaceOf(background: string | undefined, surface: Surface): Surface {
  // Without a fill of its own the cell shows the bubble, whose colours already fit.
  if (!background) return surface;
  return {
    ...surface,
    background,
    text: wordsOn(background, surface.text),
    link: legibleOn(background, surface.link),
  };
}

const styles = StyleSheet.create({
  frame: { flexGrow: 0, marginVertical: 6, borderWidth: 1, borderRadius: 8 },
  row: { flexDirection: 'row', alignItems: 'stretch' },
  cell: { padding: cellPadding },
});
