import type { BcgCardDocument, BcgTextElement, CardSide } from '@/contract/cards/document';
import { type Box, drawnBox } from '@/contract/cards/geometry';

/** Free space up to the card's edge and to what stands beside a text. */
const edge = 48;
const gap = 16;
const smallestSize = 14;

const sharesRow = (one: Box, other: Box) =>
  one.y < other.y + other.height && other.y < one.y + one.height;

/** Makes words smaller that would run off the card, or into what stands beside them. */
export function fitTexts(
  document: BcgCardDocument,
  side: CardSide,
  /** By the texts' ids, where there is less than the card leaves. */
  rooms: ReadonlyMap<string, number> = new Map(),
): void {
  const boxes = document.faces[side].elements.map((element) => ({
    element,
    box: drawnBox(element, document),
  }));
  for (const { element, box } of boxes) {
    if (element.kind !== 'text' || !element.text) continue;
    const neighbours = boxes.filter((one) => one.element !== element && sharesRow(one.box, box));
    const room = Math.min(
      rooms.get(element.id) ?? Infinity,
      roomFor(
        element,
        neighbours.map((one) => one.box),
        document.dimensions.width,
      ),
    );
    if (box.width <= room) continue;
    element.fontSize = Math.max(smallestSize, Math.floor((element.fontSize * room) / box.width));
  }
}

/** From where the text is anchored as far as nothing is in its way. */
function roomFor({ x, textAlign }: BcgTextElement, neighbours: Box[], cardWidth: number): number {
  const starts = neighbours.filter((box) => box.x > x).map((box) => box.x - gap);
  const ends = neighbours
    .filter((box) => box.x + box.width < x)
    .map((box) => box.x + box.width + gap);
  const right = Math.min(cardWidth - edge, ...starts) - x;
  const left = x - Math.max(edge, ...ends);
  if (textAlign === 'right') return left;
  return textAlign === 'center' ? 2 * Math.min(left, right) : right;
}
