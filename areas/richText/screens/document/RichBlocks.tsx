/*
 * Draws a document's blocks as native views. RichBlocks hands each node to BlockNode, which picks
 * a view by type and goes back to RichBlocks for quotes, list items and table cells, narrowing the
 * width on the way down. Paragraphs, headings and code go to TextBlock, which parts words from
 * pictures, and Words draws the text itself. Surface, width and compactness travel down as props,
 * so a table cell can replace them for its own content.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import type { OrvantaRichNode, RichImageAttributes } from '../../document/records';
import { contentOf } from './contentOf';
import { InlineContent } from './InlineContent';
import { RichImage } from './RichImage';
import { RichTable } from './RichTable';
import { blockTextStyle, type Surface } from './textStyles';

interface Place {
  surface: Surface;
  maxWidth: number;
  /** Within a table. */
  isCompact?: boolean;
}

const markerWidth = 24;
/**
 * The quote's left padding of 10 plus its border of 3. Change them together, or pictures and
 * tables inside a quote get the wrong width: 280 outside leaves 267 inside.
 */
const quoteInset = 13;

export const RichBlocks = ({ nodes, ...place }: Place & { nodes: readonly OrvantaRichNode[] }) =>
  nodes.map((node, index) => <BlockNode key={index} node={node} {...place} />);

function BlockNode({ node, ...place }: Place & { node: OrvantaRichNode }) {
  // Read before the switch, although some cases do without it, because a hook may not be called
  // conditionally.
  const colors = useColors();
  const { type, content = [] } = node;
  switch (type) {
    case 'paragraph':
    case 'heading':
      return <TextBlock node={node} {...place} />;
    case 'code_block':
      return (
        <View style={[styles.code, { backgroundColor: colors.bubbleInset }]}>
          <TextBlock node={node} {...place} />
        </View>
      );
    case 'blockquote':
      return (
        <View style={[styles.quote, { borderLeftColor: colors.accent }]}>
          <RichBlocks nodes={content} {...place} maxWidth={place.maxWidth - quoteInset} />
        </View>
      );
    case 'bullet_list':
    case 'ordered_list':
      // Numbers come from the position and start at 1. The marker takes its text style from the
      // item, so that it matches the words beside it, and a child that is no list item is still
      // drawn as one.
      return content.map((item, index) => (
        <View key={index} style={styles.item}>
          <Text
            style={[
              blockTextStyle(item, place.isCompact),
              styles.marker,
              { color: place.surface.text },
            ]}
          >
            {type === 'bullet_list' ? '•' : `${index + 1}.`}
          </Text>
          <View style={styles.itemContent}>
            <RichBlocks
              nodes={contentOf(item, 'list_item')}
              {...place}
              maxWidth={place.maxWidth - markerWidth}
            />
          </View>
        </View>
      ));
    // The table works out each cell's surface and width and passes them back here. `isCompact` is
    // set at this point and reaches everything nested in the cell through the spread props.
    case 'table':
      return (
        <RichTable table={node} {...place}>
          {(nodes, cell) => <RichBlocks isCompact nodes={nodes} {...cell} />}
        </RichTable>
      );
    case 'inline_image':
      return <RichImage picture={node.attrs as RichImageAttributes} maxWidth={place.maxWidth} />;
    case 'horizontal_rule':
      return <View style={[styles.rule, { borderColor: colors.bubbleNote }]} />;
    case 'page_break':
      return <View style={[styles.rule, styles.pageBreak, { borderColor: colors.bubbleNote }]} />;
    // Text outside a paragraph needs a Text around it, so it borrows the looks of one.
    case 'text':
    case 'hard_break':
      return <Words nodes={[node]} block={{ type: 'paragraph' }} {...place} />;
    // Wrappers out of place, such as a list item without a list, vanish, but their content is
    // drawn.
    default:
      return <RichBlocks nodes={content} {...place} />;
  }
}

/** Words and pictures in their order. A picture stands on a line of its own. */
function TextBlock({ node, ...place }: Place & { node: OrvantaRichNode }) {
  const { content = [] } = node;
  const runs: (OrvantaRichNode | OrvantaRichNode[])[] = [];
  // Neighbouring inline nodes share one run, so that they flow as one text; a picture ends the
  // run. Text, text, picture, text becomes [text, text], picture, [text].
  for (const child of content) {
    const last = runs.at(-1);
    if (child.type === 'inline_image') runs.push(child);
    else if (Array.isArray(last)) last.push(child);
    else runs.push([child]);
  }
  // Without this an empty paragraph would draw nothing, and the blank line its writer left would
  // be lost.
  if (!runs.length) return <Words nodes={[]} block={node} {...place} />;
  return runs.map((run, index) =>
    Array.isArray(run) ? (
      <Words key={index} nodes={run} block={node} {...place} />
    ) : (
      <BlockNode key={index} node={run} {...place} />
    ),
  );
}

/** An empty line is as high as one with words. */
const nothing = '\u200B';

interface WordsProps extends Place {
  nodes: readonly OrvantaRichNode[];
  /** Whose looks they have. */
  block: OrvantaRichNode;
}

/**
 * The block gives the looks and the nodes the words; they are separate because a block split by
 * pictures is drawn as several of these.
 */
const Words = ({ nodes, block, surface, isCompact }: WordsProps) => (
  <Text
    selectable={false}
    accessibilityRole={block.type === 'heading' ? 'header' : undefined}
    style={[
      styles.words,
      blockTextStyle(block, isCompact),
      block.type === 'code_block' && styles.codeWords,
      { color: surface.text },
    ]}
  >
    {nodes.length ? <InlineContent nodes={nodes} surface={surface} /> : nothing}
  </Text>
);

const styles = StyleSheet.create({
  // As the words themselves are read.
  words: { writingDirection: 'auto' },
  code: {
    marginVertical: spacing.tiny,
    paddingVertical: spacing.small,
    paddingHorizontal: 10,
    borderRadius: radii.small,
  },
  codeWords: { fontFamily: 'monospace' },
  quote: { marginVertical: spacing.tiny, paddingLeft: 10, borderLeftWidth: 3 },
  item: { flexDirection: 'row' },
  marker: { width: markerWidth },
  itemContent: { flex: 1, minWidth: 0 },
  rule: { height: 0, marginVertical: 10, borderTopWidth: 1 },
  pageBreak: { borderTopWidth: 2, borderStyle: 'dashed' },
});
