import {
  type BcgCardDocument,
  type BcgCardElement,
  type BcgTextElement,
  type CardSide,
  visibleElements,
} from './document';
import { textWidth } from './text/textWidth';

export interface Point {
  x: number;
  y: number;
}

export interface Box extends Point {
  width: number;
  height: number;
}

interface Size {
  width: number;
  height: number;
}

export const middleOf = ({ x, y, width, height }: Box): Point => ({
  x: x + width / 2,
  y: y + height / 2,
});

/**
 * The element's place and size in card units. A text begins at its baseline, and its size is only
 * an estimate: see `drawnBox` for what it covers.
 */
export function boundsOnCard(element: BcgCardElement, { dimensions }: BcgCardDocument): Box {
  const isRelative = element.coordinateMode === 'relative';
  const [across, down] = isRelative ? [dimensions.width, dimensions.height] : [1, 1];
  const estimate = estimatedSize(element);
  return {
    x: element.x * across,
    y: element.y * down,
    width: element.width == null ? estimate.width : element.width * across,
    height: element.height == null ? estimate.height : element.height * down,
  };
}

function estimatedSize(element: BcgCardElement): Size {
  if (element.kind !== 'text') return { width: 70, height: 70 };
  const { text = '', fontSize = 28 } = element;
  return { width: Math.max(35, fontSize * text.length * 0.58), height: fontSize * 1.3 };
}

/** How far letters reach above and below their baseline, in font sizes. */
const ascent = 0.75;
const descent = 0.2;
/** Of an arc's length, how far its control point lies from its chord at a full bend. */
const bend = 0.7;

/** What the element covers on the card before it is turned. It turns about the middle of this box. */
export function drawnBox(element: BcgCardElement, document: BcgCardDocument): Box {
  const bounds = boundsOnCard(element, document);
  if (element.kind !== 'text') return bounds;
  const { fontSize } = element;
  const top = bounds.y - ascent * fontSize;
  if (element.textLayout === 'arc') {
    const chord = arcChord(element, document);
    const width = Math.min(chord, textWidth(element.text, element));
    // A quadratic curve reaches half as far as its control point.
    const rise = ((element.curveAmount ?? 0) * chord * bend) / 2;
    return {
      x: bounds.x + (chord - width) / 2,
      y: top - Math.max(0, rise),
      width,
      height: (ascent + descent) * fontSize + Math.abs(rise),
    };
  }
  const lines = textLines(element);
  const width = Math.max(...lines.map((line) => textWidth(line, element)));
  const height = (ascent + descent) * fontSize + (lines.length - 1) * linePitch(element);
  const share = { left: 0, center: 0.5, right: 1 }[element.textAlign ?? 'left'];
  return { x: bounds.x - width * share, y: top, width, height };
}

/** A letter with its marks, as in "ẹ́"; an emoji with its parts; a flag. */
const characters =
  /[\u{1f1e6}-\u{1f1ff}]{2}|\P{M}[\p{M}\u{1f3fb}-\u{1f3ff}]*(?:\u200d\P{M}[\p{M}\u{1f3fb}-\u{1f3ff}]*)*/gu;

/** What stands one below the other: lines, or single characters. */
export const textLines = ({ text, textLayout }: BcgTextElement): string[] =>
  textLayout === 'vertical' ? (text.match(characters) ?? ['']) : text.split('\n');

export const linePitch = ({ fontSize, lineHeight }: BcgTextElement): number =>
  fontSize * (lineHeight || 1.2);

/** From one end of a curved text's arc to the other. */
export function arcChord(element: BcgTextElement, document: BcgCardDocument): number {
  if (element.width != null) return boundsOnCard(element, document).width;
  return Math.min(0.75 * document.dimensions.width, element.text.length * element.fontSize * 0.6);
}

/** The point that pulls a curved text's arc upwards, or down. */
export function arcControl(element: BcgTextElement, document: BcgCardDocument): Point {
  const chord = arcChord(element, document);
  const { x, y } = boundsOnCard(element, document);
  return { x: x + chord / 2, y: y - (element.curveAmount ?? 0) * chord * bend };
}

/** The point after a clockwise turn about another one. */
export function turned(point: Point, degrees: number, about: Point): Point {
  const angle = (degrees * Math.PI) / 180;
  const [dx, dy] = [point.x - about.x, point.y - about.y];
  return {
    x: about.x + dx * Math.cos(angle) - dy * Math.sin(angle),
    y: about.y + dx * Math.sin(angle) + dy * Math.cos(angle),
  };
}

/** The upright box around the element as it is drawn, turned or not. */
export function outerBox(element: BcgCardElement, document: BcgCardDocument): Box {
  const box = drawnBox(element, document);
  if (!element.rotation) return box;
  const corners = [0, 1].flatMap((across) =>
    [0, 1].map((down) => ({ x: box.x + across * box.width, y: box.y + down * box.height })),
  );
  const points = corners.map((corner) => turned(corner, element.rotation ?? 0, middleOf(box)));
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)];
  const [x, y] = [Math.min(...xs), Math.min(...ys)];
  return { x, y, width: Math.max(...xs) - x, height: Math.max(...ys) - y };
}

const isWithin = (value: number, from: number, to: number) => from <= value && value <= to;

/**
 * The topmost element under a finger, or nothing. Small ones are as wide and high as a fingertip,
 * but don't take a touch away from words that lie right under it.
 */
export function hitTestCard(
  document: BcgCardDocument,
  side: CardSide,
  x: number,
  y: number,
  viewWidth: number,
  viewHeight: number,
): string | undefined {
  if (!isView(viewWidth, viewHeight)) return undefined;
  if (!isWithin(x, 0, viewWidth) || !isWithin(y, 0, viewHeight)) return undefined;
  const { width, height } = document.dimensions;
  const touch = { x: (x * width) / viewWidth, y: (y * height) / viewHeight };
  const fingertip = Math.max(12, (24 * width) / viewWidth);
  const isHit = (element: BcgCardElement, least: number) => {
    const box = drawnBox(element, document);
    const middle = middleOf(box);
    const point = turned(touch, -(element.rotation ?? 0), middle);
    return (
      Math.abs(point.x - middle.x) <= Math.max(box.width, least) / 2 &&
      Math.abs(point.y - middle.y) <= Math.max(box.height, least) / 2
    );
  };
  const near = visibleElements(document.faces[side]).filter((one) => isHit(one, fingertip));
  const top = near.at(-1);
  if (!top || isHit(top, 0)) return top?.id;
  return (near.findLast((one) => one.kind === 'text' && isHit(one, 0)) ?? top).id;
}

const isView = (width: number, height: number) =>
  Number.isFinite(width) && Number.isFinite(height) && width > 0 && height > 0;

const toThousandths = (value: number) => Math.round(value * 1000) / 1000;

/** A finger's way on the screen as a way on the card. */
export function dragDeltaToCard(
  dx: number,
  dy: number,
  viewWidth: number,
  viewHeight: number,
  { dimensions }: BcgCardDocument,
): { dx: number; dy: number } {
  if (!Number.isFinite(dx) || !Number.isFinite(dy) || !isView(viewWidth, viewHeight)) {
    throw new Error('Invalid card canvas drag');
  }
  return {
    dx: toThousandths((dx * dimensions.width) / viewWidth),
    dy: toThousandths((dy * dimensions.height) / viewHeight),
  };
}

/** Free space that a new element keeps on every side. */
const gap = 12;

const overlaps = (a: Box, b: Box) =>
  a.x < b.x + b.width + gap &&
  a.x + a.width + gap > b.x &&
  a.y < b.y + b.height + gap &&
  a.y + a.height + gap > b.y;

/** Where a new text or shape covers nothing, or the last place tried when the face is full. */
export function findElementPlacement(
  document: BcgCardDocument,
  side: CardSide,
  kind: 'text' | 'shape',
  text = 'Your text',
  fontSize = 32,
): Point {
  const card = document.dimensions;
  const isText = kind === 'text';
  const margin = Math.max(18, Math.round(card.width * 0.045));
  const width = isText
    ? Math.min(card.width - 2 * margin, Math.max(105, Math.ceil(text.length * fontSize * 0.58)))
    : 220;
  const height = isText ? Math.ceil(fontSize * 1.3) : 90;
  // A text is placed by its baseline, and stands above it.
  const lifted = (box: Box, isLifted: boolean) =>
    isLifted ? { ...box, y: box.y - 0.8 * box.height } : box;

  const others = document.faces[side].elements
    .filter(({ visible }) => visible !== false)
    .map((element) => ({ isText: element.kind === 'text', box: boundsOnCard(element, document) }));
  const lowestText = Math.max(0, ...others.map((other) => (other.isText ? other.box.y : 0)));
  const occupied = others.map((other) => lifted(other.box, other.isText));

  const columns = [
    margin,
    Math.max(margin, Math.round((card.width - width) / 2)),
    Math.max(margin, card.width - margin - width),
  ];
  const firstRow = isText ? Math.max(margin + height, lowestText + height + 16) : margin;
  const lastRow = card.height - margin - (isText ? 0 : height);
  let place: Point = { x: margin, y: isText ? margin + height : margin };
  for (let y = firstRow; y <= lastRow; y += Math.max(26, height + 16)) {
    for (const x of columns) {
      place = { x, y };
      const box = lifted({ x, y, width, height }, isText);
      if (!occupied.some((other) => overlaps(box, other))) return place;
    }
  }
  return { x: place.x, y: Math.min(card.height - margin, place.y) };
}
