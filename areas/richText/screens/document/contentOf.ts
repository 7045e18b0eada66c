import type { OrvantaRichNode } from '../../document/records';

/** What a row, a cell or an item holds. Anything else in its place stands for itself. */
export const contentOf = (node: OrvantaRichNode, ...wrappers: OrvantaRichNode['type'][]) =>
  wrappers.includes(node.type) ? (node.content ?? []) : [node];
