/*
 * Draws one element of any kind and wraps it in a group with its opacity and turn. The kind
 * decides which module draws it, and a filter is added just for a blur or a shadow.
 */
import type { BcgCardDocument, BcgCardElement, BcgShadow } from '../document';
import { boundsOnCard, drawnBox, middleOf } from '../geometry';
import { drawImage } from './image';
import { drawInk } from './ink';
import type { DrawingPlace } from './place';
import { drawShape } from './shape';
import { type SvgNode, svg } from './svgNode';
import { drawText } from './text';

/** One element with its turn, opacity and effects. */
export function drawElement(
  element: BcgCardElement,
  document: BcgCardDocument,
  place: DrawingPlace,
): SvgNode {
  const { id, rotation, opacity = 1, shadow, blurRadius } = element;
  const name = `${place.name}-${id}`;
  const { x, y } = middleOf(drawnBox(element, document));
  const transform = rotation ? `rotate(${rotation} ${x} ${y})` : undefined;
  // From here on the name includes the element's id, as in "card-one", so the gradients, crops and
  // arcs of different elements don't share ids.
  const drawing = drawKind(element, document, { ...place, name });
  if (!shadow && !blurRadius) return svg('g', { opacity, transform }, drawing);
  const filterId = `${name}-effects`;
  // The filter sits inside the turned group, so the shadow turns too: with dx 10 and a turn of 90
  // degrees it falls downwards. The opacity applies to element and shadow together.
  return svg('g', { opacity, transform }, [
    svg('defs', {}, [effects(filterId, blurRadius, shadow)]),
    svg('g', { filter: `url(#${filterId})` }, drawing),
  ]);
}

function drawKind(
  element: BcgCardElement,
  document: BcgCardDocument,
  place: DrawingPlace,
): SvgNode[] {
  switch (element.kind) {
    case 'text':
      return drawText(element, document, place);
    case 'shape':
      return drawShape(element, boundsOnCard(element, document), place.name);
    case 'image':
      return drawImage(element, boundsOnCard(element, document), place);
    case 'ink':
      return [drawInk(element, boundsOnCard(element, document))];
  }
}

/**
 * The steps run in order, each on the result of the one before, so the shadow is that of the
 * blurred element. Needs a blur or a shadow: a filter without steps would make the element
 * disappear.
 */
function effects(id: string, blurRadius: number | undefined, shadow: BcgShadow | null | undefined) {
  const blur = blurRadius ? [svg('feGaussianBlur', { stdDeviation: blurRadius })] : [];
  const drop = shadow
    ? [
        svg('feDropShadow', {
          dx: shadow.dx,
          dy: shadow.dy,
          stdDeviation: shadow.blur,
          floodColor: shadow.color,
          floodOpacity: shadow.opacity,
        }),
      ]
    : [];
  // Half the element's size on each side: a shadow reaches beyond it.
  const area = { x: '-50%', y: '-50%', width: '200%', height: '200%' };
  return svg('filter', { id, ...area }, [...blur, ...drop]);
}
