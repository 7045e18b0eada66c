import { type BcgCardDocument, type CardSide, visibleElements } from '../document';
import { drawBackground } from './background';
import { drawElement } from './element';
import type { DrawingPlace } from './place';
import type { SvgNode } from './svgNode';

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
