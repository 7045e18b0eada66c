import { type BcgCardDocument, type CardSide, visibleElements } from '../document';
import { drawBackground } from './background';
import { drawElement } from './element';
import type { SvgNode } from './svgNode';

/** What a drawing needs to know of where it will be shown. */
export interface DrawingPlace {
  /** Begins the ids inside the drawing, which may stand beside others on one page. */
  name: string;
  /** Which face draws a family there. */
  letteringOf: (family: string | undefined, isBold: boolean) => Lettering;
  /** The pictures, by their asset. One that is missing leaves a frame. */
  imageUris: Readonly<Record<string, string>>;
}

export interface Lettering {
  fontFamily: string;
  fontWeight: 'normal' | 'bold';
  /** The face has no bold letters: a thin outline makes them so. */
  isThickened?: boolean;
}

/** One side of a card in card units, from the bottom to the top. */
export function drawFace(
  document: BcgCardDocument,
  side: CardSide,
  place: DrawingPlace,
): SvgNode[] {
  const face = document.faces[side];
  return [
    ...drawBackground(face, document.dimensions, place.name),
    ...visibleElements(face).map((element) => drawElement(element, document, place)),
  ];
}
