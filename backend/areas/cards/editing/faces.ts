/*
 * These operations change a side's layers and its look, or replace the side with a copy of the
 * other one. Layer operations keep every element on a layer that exists, which is why deleting one
 * hands its elements on. Colours, opacity and designs go through the contract's checks before they
 * are stored.
 */
import { randomUUID } from 'node:crypto';

import {
  checkBackgroundDesign,
  checkColour,
  checkFraction,
  checkPatternDesign,
} from '../../../../contract/cards/checkDocument';
import { type BcgCardFace, cardSides } from '../../../../contract/cards/document';
import {
  layerOf,
  movableElement,
  moveTo,
  newHolder,
  numberOf,
  type Operation,
  refuse,
} from './editing';

const deleteLayer: Operation = (editing) => {
  const { face } = editing;
  const layer = layerOf(editing);
  const place = face.layers.indexOf(layer);
  // The layer before takes over, or the one after if the first is deleted: removing A from A, B
  // gives its elements to B. It has to be chosen before the splice, which shifts the places.
  const neighbour = face.layers[place - 1] ?? face.layers[place + 1];
  // The call throws anyway; the return lets TypeScript know that neighbour exists from here on.
  if (!neighbour) return refuse('A side keeps at least one layer.');
  face.layers.splice(place, 1);
  for (const element of face.elements) {
    if (element.layerId === layer.id) element.layerId = neighbour.id;
  }
};

const duplicateSide: Operation = ({ document, fields }) => {
  const from = cardSides.find((name) => name === fields.fromSide);
  const to = cardSides.find((name) => name === fields.side);
  if (!from || !to || from === to) return refuse('Choose the other side to copy from.');
  if (fields.confirmReplace !== true) refuse('Confirm that this side is to be replaced.');
  // The face is replaced in the document itself, as assigning to the face of the Editing object
  // would leave the design unchanged.
  document.faces[to] = withNewIds(document.faces[from]);
};

/**
 * One map serves layers, groups and elements, so references survive the renaming: if layer L
 * becomes N, each element on L gets N as its layerId. Without new ids, both sides would hold
 * objects with the same ones. The clone keeps nested values from being shared between the sides.
 */
function withNewIds(source: BcgCardFace): BcgCardFace {
  const ids = new Map<string, string>();
  const renewed = (id: string) => {
    if (!ids.has(id)) ids.set(id, randomUUID());
    return ids.get(id) as string;
  };
  const { layers, groups, elements, ...look } = structuredClone(source);
  return {
    ...look,
    layers: layers.map((layer) => ({ ...layer, id: renewed(layer.id) })),
    groups: groups.map((group) => ({ ...group, id: renewed(group.id) })),
    elements: elements.map((element) => ({
      ...element,
      id: renewed(element.id),
      layerId: renewed(element.layerId),
      groupId: element.groupId ? renewed(element.groupId) : null,
    })),
  };
}

export const faces = {
  'move-to-layer': (editing) => {
    // The element is looked up first, so a locked one is refused before the layer is sought.
    movableElement(editing).layerId = layerOf(editing).id;
  },
  'create-layer': ({ face, fields }) => {
    // The new layer goes to the end, where layerForNew starts looking, so elements added next will
    // lie on it.
    face.layers.push(newHolder(fields.name));
  },
  'delete-layer': deleteLayer,
  'reorder-layer': (editing) =>
    moveTo(editing.face.layers, layerOf(editing), numberOf(editing.fields, 'toIndex')),
  'set-layer-visible': (editing) => {
    layerOf(editing).visible = editing.fields.visible === true;
  },
  'set-layer-locked': (editing) => {
    layerOf(editing).locked = editing.fields.locked === true;
  },
  'set-background': ({ face, fields }) => {
    face.background = checkColour(fields.color);
    // Setting a colour drops a stored design, while setting a design leaves the colour as it is.
    delete face.backgroundDesign;
  },
  'set-background-opacity': ({ face, fields }) => {
    face.backgroundOpacity = checkFraction(fields.opacity);
  },
  'set-accent-color': ({ face, fields }) => {
    face.accentColor = checkColour(fields.color);
  },
  'set-background-design': ({ face, fields }) => {
    face.backgroundDesign = checkBackgroundDesign(fields.design);
  },
  'set-pattern-design': ({ face, fields }) => {
    face.patternDesign = checkPatternDesign(fields.design);
  },
  'clear-pattern-design': ({ face }) => {
    delete face.patternDesign;
  },
  'duplicate-side': duplicateSide,
} satisfies Record<string, Operation>;
