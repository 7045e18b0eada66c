/*
 * Turns the inline nodes of a block into nested texts, with links that can be pressed.
 * InlineContent walks the nodes and calls itself for wrappers, while Run draws one stretch of
 * marked words. The result has to sit inside a Text, since line breaks and plain words come back
 * as bare strings.
 */
import { useMemo } from 'react';
import { Text } from 'react-native';

import type { OrvantaRichNode } from '../../document/records';
import { Link, linkedPartsOf, openLink } from '../LinkedText';
import { legibleOn } from './legibleColor';
import { markStyle, type Surface } from './textStyles';

interface InlineContentProps {
  nodes: readonly OrvantaRichNode[];
  surface: Surface;
}

/** What runs on within a block, blocks inside it included. Pictures have no place here. */
export const InlineContent = ({ nodes, surface }: InlineContentProps) =>
  nodes.map((node, index) => {
    if (node.type === 'text') return <Run key={index} node={node} surface={surface} />;
    if (node.type === 'hard_break') return '\n';
    return <InlineContent key={index} nodes={node.content ?? []} surface={surface} />;
  });

/** Words with the same marks. */
function Run({ node, surface }: { node: OrvantaRichNode; surface: Surface }) {
  const { text = '', marks = [] } = node;
  // Computed before the early return below, because hooks must run in the same order on each
  // render.
  const parts = useMemo(() => linkedPartsOf(text), [text]);
  const { style, target } = markStyle(marks, surface);
  // A link mark wins over addresses found in the words: the whole run then leads to its target.
  if (target) {
    return (
      <Link onPress={() => openLink(target)} style={style}>
        {text}
      </Link>
    );
  }
  // Words may have a highlight of their own, so the link colour is fitted to that before the
  // bubble's.
  const behind = String(style.backgroundColor ?? surface.background);
  const linkStyle = { color: legibleOn(behind, surface.link) };
  const words = parts.map(({ text: part, open, copy }, index) =>
    open ? (
      <Link key={index} onPress={open} onLongPress={copy} style={linkStyle}>
        {part}
      </Link>
    ) : (
      part
    ),
  );
  return marks.length ? <Text style={style}>{words}</Text> : words;
}
