/*
 * Turns a tree of plain SVG nodes into react-native-svg components. Each tag is looked up in a
 * table, its attributes become props, and its children go through the same step.
 */
import { type ComponentType, memo, type ReactNode } from 'react';
import {
  Circle,
  ClipPath,
  Defs,
  Ellipse,
  FeDropShadow,
  FeGaussianBlur,
  Filter,
  G,
  Image,
  Line,
  LinearGradient,
  Path,
  Pattern,
  Polygon,
  RadialGradient,
  Rect,
  Stop,
  Svg,
  Text,
  TextPath,
} from 'react-native-svg';

import type { SvgNode, SvgTag } from '@/contract/cards/drawing/svgNode';

type Drawn = ComponentType<Record<string, unknown> & { children?: ReactNode }>;

/**
 * The cast stops the compiler from comparing this table with `SvgTag`, so a new tag needs its
 * entry added here by hand.
 */
const components = {
  circle: Circle,
  clipPath: ClipPath,
  defs: Defs,
  ellipse: Ellipse,
  feDropShadow: FeDropShadow,
  feGaussianBlur: FeGaussianBlur,
  filter: Filter,
  g: G,
  image: Image,
  line: Line,
  linearGradient: LinearGradient,
  path: Path,
  pattern: Pattern,
  polygon: Polygon,
  radialGradient: RadialGradient,
  rect: Rect,
  stop: Stop,
  svg: Svg,
  text: Text,
  textPath: TextPath,
} as unknown as Record<SvgTag, Drawn>;

function Node({ tag, attributes, children, text }: SvgNode) {
  const Component = components[tag];
  // A leaf gets no children at all, not an empty text and an empty list.
  if (!text && !children.length) return <Component {...attributes} />;
  return (
    <Component {...attributes}>
      {text}
      {children.map((child, place) => (
        <Node key={place} {...child} />
      ))}
    </Component>
  );
}

/** A drawing as components. It is drawn anew only when it is another one. */
export const SvgNodes = memo(function SvgNodes({ nodes }: { nodes: SvgNode[] }) {
  // The memo compares `nodes` by reference, so callers should keep the same array while the
  // drawing is unchanged.
  return nodes.map((node, place) => <Node key={place} {...node} />);
});
