import type { BcgInkElement, InkPoint } from '../document';
import type { Box } from '../geometry';
import { type SvgNode, svg } from './svgNode';

/** An open line through the points of a stroke, which is drawn in a box of one by one. */
const inkPath = (stroke: InkPoint[]): string =>
  stroke.map(([x, y], index) => `${index ? 'L' : 'M'}${x} ${y}`).join('');

export function drawInk(element: BcgInkElement, { x, y, width, height }: Box): SvgNode {
  const look = {
    fill: 'none',
    stroke: element.inkColor ?? '#172A49',
    // The box stretches the lines too: they get their full width along its longer side.
    strokeWidth: (element.strokeWidth || 3) / Math.max(width, height),
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  };
  const transform = `translate(${x} ${y}) scale(${width} ${height})`;
  const lines = element.strokes.map((stroke) => svg('path', { d: inkPath(stroke), ...look }));
  return svg('g', { transform }, lines);
}
