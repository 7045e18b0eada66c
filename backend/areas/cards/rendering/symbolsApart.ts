import type { SvgNode } from '../../../../contract/cards/drawing/svgNode';
import { isSymbol, textWidth } from '../../../../contract/cards/text/textWidth';
import { familyOfFace } from './fontFiles';

const shareBefore: Record<string, number> = { start: 0, middle: 0.5, end: 1 };

/** Symbols and emoji, with what joins them, or all the rest. */
const pieceForm =
  /(?:[\u2190-\u2bff\u{1f000}-\u{1faff}][\u200d\ufe0f]*)+|[^\u2190-\u2bff\u{1f000}-\u{1faff}]+/gu;

/**
 * Draws symbols as texts of their own. The faces of cards lack them, and the renderer would take the
 * digits beside them from the other face, too.
 */
export function symbolsApart(node: SvgNode): SvgNode[] {
  const { tag, attributes, children, text = '' } = node;
  const pieces = text.match(pieceForm) ?? [];
  if (tag !== 'text' || !pieces.some(isSymbol)) {
    return [{ ...node, children: children.flatMap(symbolsApart) }];
  }
  const lettering = {
    fontSize: Number(attributes.fontSize),
    fontFamily: familyOfFace(String(attributes.fontFamily)),
    fontWeight: attributes.fontWeight === 'bold' ? ('bold' as const) : ('normal' as const),
    letterSpacing: Number(attributes.letterSpacing ?? 0),
  };
  const widthOf = (piece: string) => textWidth(piece, lettering);
  const before = widthOf(text) * (shareBefore[String(attributes.textAnchor)] ?? 0);
  let x = Number(attributes.x) - before;
  return pieces.map((piece) => {
    const start = x + widthOf(piece) - widthOf(piece.trimStart());
    x += widthOf(piece);
    return { ...node, attributes: { ...attributes, x: start, textAnchor: 'start' }, text: piece };
  });
}
