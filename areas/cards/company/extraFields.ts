import { type BcgAdditionalField, backKinds, frontKinds, mostExtraFields } from './details';

export type CardFaceMode = 'front' | 'back';

export const kindsOf: Record<CardFaceMode, readonly BcgAdditionalField['kind'][]> = {
  front: frontKinds,
  back: backKinds,
};

const newId = () =>
  `extra-${Date.now().toString(36)}-${Math.floor(Math.random() * 100_000).toString(36)}`;

/** One more entry, unless both sides together have as many as a card may have. */
export const addField = (
  fields: BcgAdditionalField[],
  kind: BcgAdditionalField['kind'],
): BcgAdditionalField[] => {
  if (fields.length >= mostExtraFields) return fields;
  const label = kind === 'custom' ? 'Custom field' : '';
  return [...fields, { id: newId(), kind, label, value: '', visible: true, icon: 'none' }];
};

/** Changes places with the next entry in the list, when that is one of the same side. */
export function moveField(
  fields: BcgAdditionalField[],
  id: string,
  step: -1 | 1,
): BcgAdditionalField[] {
  const place = fields.findIndex((field) => field.id === id);
  const [field, neighbour] = [fields[place], fields[place + step]];
  const isSameSide = (kinds: readonly string[]) =>
    kinds.includes(field?.kind ?? '') && kinds.includes(neighbour?.kind ?? '');
  if (!field || !neighbour || !Object.values(kindsOf).some(isSameSide)) return fields;
  const moved = [...fields];
  moved[place] = neighbour;
  moved[place + step] = field;
  return moved;
}
