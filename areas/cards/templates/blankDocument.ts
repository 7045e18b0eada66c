import type {
  BcgCardDocument,
  BcgCardElement,
  BcgCardFace,
  CardSide,
} from '@/contract/cards/document';

const blankFace = (layerNumber: number): BcgCardFace => ({
  background: '#FFFFFF',
  layers: [
    {
      id: `bc020000-0000-4020-8020-${String(layerNumber).padStart(12, '0')}`,
      name: 'Base',
      visible: true,
      locked: false,
    },
  ],
  groups: [],
  elements: [],
});

export const createBlankDocument = (): BcgCardDocument => ({
  schemaVersion: 2,
  title: 'New business card',
  cardType: 'professional',
  orientation: 'landscape',
  dimensions: { width: 1050, height: 600, unit: 'px' },
  faces: { front: blankFace(1), back: blankFace(2) },
});

/** What a builder says of an element; the rest is alike for all new ones. */
export type NewElement = BcgCardElement extends infer Element
  ? Element extends BcgCardElement
    ? Omit<Element, 'id' | 'layerId'>
    : never
  : never;

/** Puts an element on top of a new face. Its id tells who built it and its place on the card. */
export function addElement(
  document: BcgCardDocument,
  side: CardSide,
  idStart: string,
  element: NewElement,
): void {
  const face = document.faces[side];
  const number = face.elements.length + 1 + (side === 'back' ? 100 : 0);
  face.elements.push({
    id: idStart + String(number).padStart(12, '0'),
    layerId: face.layers[0]?.id ?? '',
    groupId: null,
    visible: true,
    locked: false,
    opacity: 1,
    rotation: 0,
    coordinateMode: 'absolute',
    ...element,
  } as BcgCardElement);
}
