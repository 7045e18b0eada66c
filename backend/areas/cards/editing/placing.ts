/*
 * Elements are moved, resized, turned and lined up here. Distances are worked out in card units
 * from the boxes that the geometry helpers give, and moveBy turns them into the form in which the
 * element stores its place. Locked elements stay where they are, and an operation is refused if
 * nothing in the selection can move. In align and distribute they still count when the target
 * places are worked out.
 */
import type { BcgCardDocument, BcgCardElement } from '../../../../contract/cards/document';
import { type Box, boundsOnCard, outerBox } from '../../../../contract/cards/geometry';
import {
  type Editing,
  elementsOf,
  movable,
  movableElement,
  numberOf,
  type Operation,
  refuse,
} from './editing';

/** Moves an element by card units, however its place is stored. */
export function moveBy(
  element: BcgCardElement,
  { dimensions }: BcgCardDocument,
  dx: number,
  dy: number,
): void {
  // A relative place is a share of the card: moving by 60 on a card 600 wide adds 0.1 to x.
  const isRelative = element.coordinateMode === 'relative';
  element.x += isRelative ? dx / dimensions.width : dx;
  element.y += isRelative ? dy / dimensions.height : dy;
}

const drag: Operation = (editing) => {
  const { face, document, fields } = editing;
  const [dx, dy] = [numberOf(fields, 'dx'), numberOf(fields, 'dy')];
  for (const element of movable(face, elementsOf(editing))) moveBy(element, document, dx, dy);
};

/** A text is as large as its letters. */
const resize: Operation = (editing) => {
  const { document, fields } = editing;
  const element = movableElement(editing);
  const [width, height] = [numberOf(fields, 'width'), numberOf(fields, 'height')];
  if (width <= 0 || height <= 0) refuse('An object needs a width and a height.');
  // Width and height are stored as sent, so they must be in the element's own mode: shares if it
  // is relative, card units if not.
  if (element.kind !== 'text') {
    Object.assign(element, { width, height });
    return;
  }
  const isRelative = element.coordinateMode === 'relative';
  const target = height * (isRelative ? document.dimensions.height : 1);
  // Only the height sets the size of a text. A relative height of 0.1 on a card 600 high asks for
  // 60; if the text is 40 high now, the factor is 1.5 and a font size of 24 becomes 36.
  const factor = target / boundsOnCard(element, document).height;
  element.fontSize = Math.max(1, Math.round(element.fontSize * factor * 10) / 10);
  // The factor is a plain ratio, so it fits relative and absolute sizes alike. Sizes that are not
  // set stay unset.
  if (element.width != null) element.width *= factor;
  if (element.height != null) element.height *= factor;
};

const rotate: Operation = (editing) => {
  const element = movableElement(editing);
  // Angles beyond a full turn are cut off, not wrapped: 400 becomes 360.
  element.rotation = Math.max(-360, Math.min(360, numberOf(editing.fields, 'rotation')));
};

const snap: Operation = (editing) => {
  const { face, document, fields } = editing;
  const grid = numberOf(fields, 'gridSize');
  if (grid <= 0) refuse('The grid needs a size.');
  for (const element of movable(face, elementsOf(editing))) {
    const { x, y } = boundsOnCard(element, document);
    // The way to the nearest grid line, for the left and top of the box: with a grid of 10, a
    // place of 47 gives 3.
    const away = (place: number) => Math.round(place / grid) * grid - place;
    moveBy(element, document, away(x), away(y));
  }
};

/** Where along the axis each edge lies: a share of the box's extent. */
const edges = new Map<unknown, { axis: 'x' | 'y'; share: number }>(
  Object.entries({
    left: { axis: 'x', share: 0 },
    center: { axis: 'x', share: 0.5 },
    right: { axis: 'x', share: 1 },
    top: { axis: 'y', share: 0 },
    middle: { axis: 'y', share: 0.5 },
    bottom: { axis: 'y', share: 1 },
  }),
);

const extentOf = (box: Box, axis: 'x' | 'y') => (axis === 'x' ? box.width : box.height);

function moveAlong(
  element: BcgCardElement,
  document: BcgCardDocument,
  axis: 'x' | 'y',
  distance: number,
) {
  moveBy(element, document, axis === 'x' ? distance : 0, axis === 'y' ? distance : 0);
}

/** Lines elements up with the outermost of them, or around the middle of all. */
const align: Operation = (editing) => {
  const { face, document, fields } = editing;
  const { axis, share } = edges.get(fields.edge) ?? refuse('Choose an edge to align to.');
  const elements = elementsOf(editing);
  const boxes = elements.map((element) => outerBox(element, document));
  const start = Math.min(...boxes.map((box) => box[axis]));
  const end = Math.max(...boxes.map((box) => box[axis] + extentOf(box, axis)));
  // All selected boxes set the line, locked ones too. Boxes from 10 to 50 and from 100 to 200 have
  // their centre line at 105.
  const line = start + (end - start) * share;
  for (const element of movable(face, elements)) {
    const box = outerBox(element, document);
    // The element's own point at the same share is brought to the line. The box from 10 to 50 has
    // its centre at 30, so it moves by 75.
    moveAlong(element, document, axis, line - (box[axis] + extentOf(box, axis) * share));
  }
};

/** The same space between all; the first and the last one stay. */
const distribute: Operation = (editing) => {
  const { face, document, fields } = editing;
  const axis = fields.axis === 'vertical' ? 'y' : 'x';
  // Sorting by the starting edge makes the order of selection irrelevant. The first and last boxes
  // are those that start first and last.
  const placed = elementsOf(editing)
    .map((element) => ({ element, box: outerBox(element, document) }))
    .sort((one, other) => one.box[axis] - other.box[axis]);
  const [first, last] = [placed[0]?.box, placed.at(-1)?.box];
  if (placed.length < 3 || !first || !last) return refuse('Select at least three objects.');
  const free = new Set(
    movable(
      face,
      placed.map(({ element }) => element),
    ),
  );
  const taken = placed.reduce((sum, { box }) => sum + extentOf(box, axis), 0);
  // Boxes from 0 to 20, 30 to 50 and 100 to 120 span 120 and fill 60, which leaves two gaps of 30
  // and starts at 0, 50 and 100. If the boxes need more than the span, the gap is negative and
  // they overlap evenly.
  const gap = (last[axis] + extentOf(last, axis) - first[axis] - taken) / (placed.length - 1);
  let place = first[axis];
  for (const { element, box } of placed) {
    if (free.has(element)) moveAlong(element, document, axis, place - box[axis]);
    // The place moves on past a locked element as if it had been moved, so the others keep their
    // planned places.
    place += extentOf(box, axis) + gap;
  }
};

export const placing = { drag, resize, rotate, snap, align, distribute } satisfies Record<
  string,
  (editing: Editing) => void
>;
