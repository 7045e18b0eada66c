/*
 * One editing step is found by its action name in one of two tables, run on a deep copy of the
 * design, and the whole result is checked before it is returned. Operations return nothing: they
 * change the Editing object, from which design and clipboard are read afterwards. Undo and redo
 * are in neither table and are refused here.
 */
import { checkCardDocument, checkDimensions } from '../../../../contract/cards/checkDocument';
import {
  type BcgCardDocument,
  type BcgCardElement,
  cardSides,
} from '../../../../contract/cards/document';
import type { CardAction, SideAction } from '../../../../contract/cards/editor';
import type { Fields } from '../../../../contract/fields';
import { type Editing, type Operation, refuse } from './editing';
import { elements } from './elements';
import { faces } from './faces';
import { placing } from './placing';
import { refit } from './refit';

const longestTitle = 100;

/**
 * Trimming comes first, so leading spaces do not use up the hundred characters.
 */
export const cutTitle = (title: string) => title.trim().slice(0, longestTitle);

const onOneSide: Record<SideAction, Operation> = { ...elements, ...placing, ...faces };

const onTheCard: Record<Exclude<CardAction, 'undo' | 'redo'>, Operation> = {
  'set-title': ({ document, fields }) => {
    document.title = cutTitle(String(fields.title ?? ''));
    if (!document.title) refuse('A card needs a title.');
  },
  'set-orientation': ({ document, fields }) => {
    const orientation = fields.orientation === 'portrait' ? 'portrait' : 'landscape';
    // Without this return, asking for the present orientation would swap width and height all the
    // same. A real change turns 1000 by 600 into 600 by 1000.
    if (orientation === document.orientation) return;
    const { width, height } = document.dimensions;
    document.orientation = orientation;
    refit(document, height, width);
  },
  'set-dimensions': ({ document, fields }) => {
    // This has to come before refit, since the casts below rely on it.
    checkDimensions(fields.width, fields.height, document.orientation);
    refit(document, fields.width as number, fields.height as number);
  },
};

interface Outcome {
  document: BcgCardDocument;
  clipboard: BcgCardElement[];
}

/** The design after one step of editing, or a refusal. What was given stays as it was. */
export function applyOperation(
  document: BcgCardDocument,
  clipboard: BcgCardElement[],
  fields: Fields,
): Outcome {
  const copy = structuredClone(document);
  const side = cardSides.find((name) => name === fields.side);
  const action = String(fields.action);
  const isOnSide = Object.hasOwn(onOneSide, action);
  if (isOnSide && !side) refuse('Choose a side of the card.');
  // Actions on the whole card may come without a side. The front then fills the field, and those
  // operations do not read it.
  const editing: Editing = { document: copy, face: copy.faces[side ?? 'front'], fields, clipboard };
  const operations: Record<string, Operation> = isOnSide ? onOneSide : onTheCard;
  // Only own keys count, so an action named "constructor" is refused and not taken from the
  // prototype.
  if (!Object.hasOwn(operations, action)) refuse('This kind of change isn’t known.');
  operations[action]?.(editing);
  return { document: checkCardDocument(editing.document), clipboard: editing.clipboard };
}
