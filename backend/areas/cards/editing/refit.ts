import type { BcgCardDocument, BcgCardElement } from '../../../../contract/cards/document';
import { type Box, boundsOnCard, outerBox } from '../../../../contract/cards/geometry';

interface Size {
  width: number;
  height: number;
}

/** Free space around the content, as a share of the card. */
const margin = 0.06;
/** Content that took this much of a card's width or height fills the next one, too. */
const full = 0.8;

/** Gives the card another size, and makes what is on it fit there. */
export function refit(document: BcgCardDocument, width: number, height: number): void {
  const old = { ...document.dimensions };
  const card = { width, height };
  const isSameShape = Math.abs(width / height / (old.width / old.height) - 1) < 0.02;
  for (const { elements, patternDesign } of Object.values(document.faces)) {
    const placed = elements.map((element) => ({ element, box: boundsOnCard(element, document) }));
    const content = elements.filter((_, place) => !spans(placed[place]?.box as Box, old));
    const frame = isSameShape
      ? { x: 0, y: 0, ...old }
      : frameAround(
          content.map((element) => outerBox(element, document)),
          old,
        );
    const scale = isSameShape ? width / old.width : scaleFor(frame, old, card);
    const shiftX = shiftAlong(frame.x, frame.width, old.width, width, scale);
    const shiftY = shiftAlong(frame.y, frame.height, old.height, height, scale);
    for (const { element, box } of placed) {
      scaleLook(element, scale);
      if (content.includes(element)) place(element, box, [scale, scale], [shiftX, shiftY]);
      else place(element, box, [width / old.width, height / old.height], [0, 0]);
    }
    if (patternDesign) patternDesign.size = Math.max(8, Math.min(250, patternDesign.size * scale));
  }
  Object.assign(document.dimensions, card);
}

type Pair = [across: number, down: number];

function place(element: BcgCardElement, box: Box, [across, down]: Pair, [x, y]: Pair): void {
  Object.assign(element, {
    coordinateMode: 'absolute',
    x: box.x * across + x,
    y: box.y * down + y,
    ...(element.width != null && { width: box.width * across }),
    ...(element.height != null && { height: box.height * down }),
  });
}

/** The free space before and after the content is shared out as it was on the old card. */
function shiftAlong(from: number, length: number, old: number, card: number, scale: number) {
  const share = from / Math.max(1, old - length);
  return share * (card - length * scale) - from * scale;
}

/** Bands, bars and pictures that reach from edge to edge still do so on the new card. */
const spans = (box: Box, card: Size) =>
  (box.x <= 1 && box.x + box.width >= card.width * 0.99) ||
  (box.y <= 1 && box.y + box.height >= card.height * 0.99);

function frameAround(boxes: Box[], card: Size): Box {
  if (!boxes.length) return { x: 0, y: 0, ...card };
  const x = Math.min(...boxes.map((box) => box.x));
  const y = Math.min(...boxes.map((box) => box.y));
  return {
    x,
    y,
    width: Math.max(1, ...boxes.map((box) => box.x + box.width - x)),
    height: Math.max(1, ...boxes.map((box) => box.y + box.height - y)),
  };
}

function scaleFor(frame: Size, old: Size, card: Size): number {
  const room = 1 - 2 * margin;
  const fitting = Math.min((card.width * room) / frame.width, (card.height * room) / frame.height);
  const wasFull = Math.max(frame.width / old.width, frame.height / old.height) >= full;
  return wasFull ? fitting : Math.min(1, fitting);
}

const scaled = ['fontSize', 'letterSpacing', 'strokeWidth', 'outlineWidth', 'radius', 'blurRadius'];

function scaleLook(element: BcgCardElement, scale: number): void {
  const fields = element as unknown as Record<string, unknown>;
  for (const name of scaled) {
    const value = fields[name];
    if (typeof value === 'number') fields[name] = Math.round(value * scale * 100) / 100;
  }
  const { shadow } = element;
  if (shadow) {
    element.shadow = {
      ...shadow,
      dx: shadow.dx * scale,
      dy: shadow.dy * scale,
      blur: shadow.blur * scale,
    };
  }
}
