/*
 * These operations add, change, remove, copy and group the elements of one side, and are reached
 * through the table at the end. They find their targets with the shared helpers, which refuse when
 * nothing matches, and then change the face in place. The clipboard is replaced by copy and read
 * by paste. Whatever can take the last member out of a group must end with dropEmptyGroups.
 */
import { randomUUID } from 'node:crypto';

import type { BcgCardElement, BcgCardFace } from '../../../../contract/cards/document';
import { fieldsOf } from '../../../../contract/fields';
import {
  type Editing,
  elementOf,
  elementsOf,
  layerForNew,
  moveTo,
  numberOf,
  type Operation,
  refuse,
} from './editing';
import { moveBy } from './placing';

/** Adds an element with the fields of the operation; whether they are right is checked at the end. */
const add =
  (kind: BcgCardElement['kind'], usual: object = {}): Operation =>
  ({ face, fields }) => {
    // The action and side belong to the operation and must not end up as fields of the element.
    const { action, side, ...given } = fields;
    // The order of the spreads decides who wins: given fields replace the usual ones, and the
    // fixed ones below replace both. A sent id or locked flag therefore has no effect.
    face.elements.push({
      ...usual,
      ...given,
      kind,
      id: randomUUID(),
      layerId: layerForNew(face),
      groupId: null,
      visible: true,
      locked: false,
      opacity: 1,
      rotation: 0,
      coordinateMode: 'absolute',
    } as unknown as BcgCardElement);
  };

/** These have operations of their own, which know what may be moved and what belongs together. */
const notPatched = [
  ...['__proto__', 'id', 'kind', 'layerId', 'groupId', 'locked', 'visible', 'assetId'],
  ...['x', 'y', 'width', 'height', 'rotation', 'coordinateMode'],
];

const update: Operation = (editing) => {
  const element = elementOf(editing);
  const patch = fieldsOf(editing.fields.patch);
  // The key alone is enough for a refusal, even if its value is null.
  if (notPatched.some((name) => Object.hasOwn(patch, name)))
    refuse('This can’t be changed like that.');
  for (const [name, value] of Object.entries(patch)) {
    // A null in the patch clears a field: { shadow: null } leaves shadow undefined.
    Object.assign(element, { [name]: value ?? undefined });
  }
};

const remove: Operation = (editing) => {
  const { face } = editing;
  const element = elementOf(editing);
  if (element.locked) refuse('This object is locked. Unlock it before removing it.');
  face.elements.splice(face.elements.indexOf(element), 1);
  dropEmptyGroups(face);
};

function dropEmptyGroups(face: BcgCardFace): void {
  face.groups = face.groups.filter(({ id }) => face.elements.some((one) => one.groupId === id));
}

/** How far a copy lies from what it would cover. */
const step = 20;

/**
 * Shared by paste and duplicate. Copies get their own ids, leave their group and are unlocked.
 * They keep their layer if this side has it, which may not be so after copying from the other
 * side.
 */
function addCopies({ document, face }: Editing, elements: BcgCardElement[]): void {
  const layerIds = new Set(face.layers.map(({ id }) => id));
  const isTaken = ({ x, y }: BcgCardElement) =>
    face.elements.some((other) => other.x === x && other.y === y);
  const copies = elements.map((element) => ({
    ...structuredClone(element),
    id: randomUUID(),
    layerId: layerIds.has(element.layerId) ? element.layerId : layerForNew(face),
    groupId: null,
    locked: false,
  }));
  // All copies move together as long as one of them lies exactly on an element, so their distances
  // stay the same. With elements at (100, 100) and (120, 120), a copy of the first lands at (140,
  // 140).
  while (copies.some(isTaken)) for (const copy of copies) moveBy(copy, document, step, step);
  face.elements.push(...copies);
}

const paste: Operation = (editing) => {
  if (!editing.clipboard.length) refuse('Copy an object first.');
  addCopies(editing, editing.clipboard);
};

const group: Operation = (editing) => {
  const { face, fields } = editing;
  const members = elementsOf(editing);
  // The same id sent twice counts as one object, because elementsOf filters the face by a set of
  // ids.
  if (members.length < 2) refuse('Select at least two objects to group.');
  const id = randomUUID();
  face.groups.push({ id, name: String(fields.name ?? ''), visible: true, locked: false });
  for (const member of members) member.groupId = id;
  // Members may have come from other groups, which can now be empty. The new group has its members
  // by this point and stays.
  dropEmptyGroups(face);
};

const ungroup: Operation = ({ face, fields }) => {
  for (const element of face.elements) {
    if (element.groupId === fields.groupId) element.groupId = null;
  }
  dropEmptyGroups(face);
};

export const elements = {
  'add-text': add('text', { fontFamily: 'Share', fontWeight: 'normal' }),
  'add-shape': add('shape'),
  'add-image': add('image'),
  'add-ink': add('ink'),
  'update-element': update,
  remove,
  duplicate: (editing) => addCopies(editing, elementsOf(editing)),
  copy: (editing) => {
    // A clone, so that later changes to the elements do not reach the clipboard.
    editing.clipboard = structuredClone(elementsOf(editing));
  },
  paste,
  // The index counts after the element was taken out: moving a to 1 in a, b, c gives b, a, c.
  reorder: (editing) =>
    moveTo(editing.face.elements, elementOf(editing), numberOf(editing.fields, 'toIndex')),
  'set-locked': (editing) => {
    elementOf(editing).locked = editing.fields.locked === true;
  },
  'set-visible': (editing) => {
    elementOf(editing).visible = editing.fields.visible === true;
  },
  'group-elements': group,
  'ungroup-elements': ungroup,
} satisfies Record<string, Operation>;
