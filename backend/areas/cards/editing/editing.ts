import { randomUUID } from 'node:crypto';

import {
  type BcgCardDocument,
  type BcgCardElement,
  type BcgCardFace,
  type BcgElementGroup,
  type BcgLayer,
  canMove,
} from '../../../../contract/cards/document';
import type { Fields } from '../../../../contract/fields';
import { Refusal } from '../../area';

/** What an operation works on: a copy of the design that it may change as it likes. */
export interface Editing {
  document: BcgCardDocument;
  /** The side that the operation names. */
  face: BcgCardFace;
  fields: Fields;
  clipboard: BcgCardElement[];
}

export type Operation = (editing: Editing) => void;

export const refuse = (sentence: string): never => {
  throw new Refusal(422, 'refused', sentence);
};

export function elementOf({ face, fields }: Editing): BcgCardElement {
  const element = face.elements.find(({ id }) => id === fields.elementId);
  return element ?? refuse('This object is no longer on the card.');
}

export function elementsOf({ face, fields }: Editing): BcgCardElement[] {
  const ids = new Set([fields.elementIds].flat());
  const elements = face.elements.filter(({ id }) => ids.has(id));
  return elements.length ? elements : refuse('Select an object on this side of the card first.');
}

/** Those that nothing holds in their place. Some may be locked, but not all. */
export function movable(face: BcgCardFace, elements: BcgCardElement[]): BcgCardElement[] {
  const free = elements.filter((element) => canMove(face, element));
  return free.length
    ? free
    : refuse('This object or its layer is locked. Unlock it before moving.');
}

/** The one element of an operation that changes its place. */
export function movableElement(editing: Editing): BcgCardElement {
  const element = elementOf(editing);
  movable(editing.face, [element]);
  return element;
}

export function layerOf({ face, fields }: Editing): BcgLayer {
  const layer = face.layers.find(({ id }) => id === fields.layerId);
  return layer ?? refuse('This layer is no longer on the card.');
}

/** New elements lie on the highest layer where they can be seen and moved. */
export function layerForNew({ layers }: BcgCardFace): string {
  const layer = layers.findLast(({ visible, locked }) => visible && !locked) ?? layers.at(-1);
  return layer?.id ?? '';
}

export const newHolder = (name: unknown): BcgElementGroup => ({
  id: randomUUID(),
  name: String(name ?? ''),
  visible: true,
  locked: false,
});

/** The number of a field. Anything else would make nonsense of a place or size. */
export function numberOf(fields: Fields, name: string): number {
  const value = fields[name];
  return typeof value === 'number' && Number.isFinite(value)
    ? value
    : refuse('A number is missing or unreadable.');
}

/** Puts an item at another place of its list. */
export function moveTo<Item>(items: Item[], item: Item, index: number): void {
  items.splice(items.indexOf(item), 1);
  items.splice(Math.max(0, Math.min(items.length, Math.round(index))), 0, item);
}
