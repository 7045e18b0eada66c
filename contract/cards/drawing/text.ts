/*
 * Draws a text either as one run along an arc or as separate lines below each other. Positions
 * come from the geometry module, while the place decides on the face. Both ways share the same
 * lettering, and a vertical layout has no branch here: it depends on what textLines returns.
 */
import type { BcgCardDocument, BcgTextElement } from '../document';
import { arcChord, arcControl, boundsOnCard, linePitch, textLines } from '../geometry';
import type { DrawingPlace } from './place';
import { type SvgNode, svg, svgText } from './svgNode';

const anchors = { left: 'start', center: 'middle', right: 'end' } as const;
/** Make a text run one way, whatever script it begins with. */
const directions = { ltr: '\u2066', rtl: '\u2067' };
const directionEnd = '\u2069';

const directed = (text: string, direction: BcgTextElement['textDirection'] = 'auto') =>
  direction === 'auto' ? text : directions[direction] + text + directionEnd;

/** How far slanted letters lean: the tangent of 12 degrees. */
const lean = 0.2126;

export function drawText(
  element: BcgTextElement,
  document: BcgCardDocument,
  place: DrawingPlace,
): SvgNode[] {
  const { x, y } = boundsOnCard(element, document);
  const textAnchor = anchors[element.textAlign ?? 'left'];
  const lettering = letteringOf(element, place);
  if (element.textLayout === 'arc') {
    const id = `${place.name}-arc`;
    const control = arcControl(element, document);
    const end = x + arcChord(element, document);
    // The arc starts and ends on the baseline and passes halfway to its control point: with the
    // baseline at 100 and the control at -40, its top is at 30.
    const arc = svg('path', { id, d: `M${x} ${y}Q${control.x} ${control.y} ${end} ${y}` });
    const words = svgText('textPath', { href: `#${id}`, startOffset: '50%' }, element.text);
    return [svg('defs', {}, [arc]), svg('text', { ...lettering, textAnchor: 'middle' }, [words])];
  }
  return textLines(element).flatMap((line, index) => {
    const baseline = y + index * linePitch(element);
    // Drawn slanted, not by an italic face: few of the faces have one.
    const isSlanted = element.fontStyle && element.fontStyle !== 'normal';
    // Shifts each point by lean times its height above the baseline, so the baseline stays in
    // place and a point 20 above it moves about 4.3 to the right.
    const transform = isSlanted ? `matrix(1 0 ${-lean} 1 ${baseline * lean} 0)` : undefined;
    const position = { x, y: baseline, textAnchor, transform };
    // A blank line draws nothing, but its index still counts, so the gap remains.
    if (!line.trim()) return [];
    return svgText('text', { ...lettering, ...position }, directed(line, element.textDirection));
  });
}

function letteringOf(element: BcgTextElement, place: DrawingPlace): SvgNode['attributes'] {
  const { fontSize, color, letterSpacing, outlineWidth, outlineColor = '#000000' } = element;
  const { isThickened, ...face } = place.letteringOf(
    element.fontFamily,
    element.fontWeight === 'bold',
  );
  // An outline of the element's own takes precedence over the thickening, which at font size 30 is
  // a stroke of 1 in the text's colour.
  const outline = outlineWidth
    ? { stroke: outlineColor, strokeWidth: outlineWidth }
    : isThickened && { stroke: color, strokeWidth: fontSize / 30 };
  return { ...face, fontSize, fill: color, letterSpacing: letterSpacing || undefined, ...outline };
}
