/*
 * Turns a shape element and its box on the card into nodes. Lines and curves are strokes, closed
 * shapes are filled with a colour or a metal gradient, and icons are outlines scaled from their
 * grid. Corners of polygons are kept as fractions, so they stretch with the box.
 */
import type { BcgShapeElement, CardIcon } from '../document';
import type { Box } from '../geometry';
import { type SvgNode, svg } from './svgNode';

/** From the top left corner to the bottom right one. */
const metals = {
  gold: ['#59421F', '#E6BC65', '#FFF2BB', '#967036'],
  silver: ['#49535E', '#CFD5DF', '#FFFFFF', '#788698'],
  bronze: ['#5B2C1E', '#D28B4D', '#F3C58A', '#874727'],
} as const;

/** Outlines on a grid of 24. */
const icons: Record<CardIcon, string> = {
  'icon-phone':
    'M22 16.92v3a2 2 0 0 1-2.18 2A19.79 19.79 0 0 1 2 4.18 2 2 0 0 1 4 2h3a2 2 0 0 1 2 1.72l.5 3a2 2 0 0 1-.57 1.71L7.1 10.27a16 16 0 0 0 6.63 6.63l1.84-1.83a2 2 0 0 1 1.71-.57l3 .5A2 2 0 0 1 22 16.92z',
  'icon-mail':
    'M4 4h16a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z M22 6 12 13 2 6',
  'icon-globe':
    'M12 2a10 10 0 1 0 0 20 10 10 0 1 0 0-20z M2 12h20 M12 2a15 15 0 0 1 0 20 M12 2a15 15 0 0 0 0 20',
  'icon-location':
    'M20 10c0 5-8 12-8 12S4 15 4 10a8 8 0 1 1 16 0z M12 10m-2.5 0a2.5 2.5 0 1 0 5 0a2.5 2.5 0 1 0-5 0',
};

type UnitPoint = readonly [x: number, y: number];

/** Five tips, the first straight up, and the notches between them. */
const starPoints: UnitPoint[] = Array.from({ length: 10 }, (_, index) => {
  // Steps of 36 degrees, starting upwards: index 0 is the tip at 0.5,0 and index 1 the notch near
  // 0.63,0.32. Even indexes are tips, odd ones notches.
  const angle = ((-90 + 36 * index) * Math.PI) / 180;
  const distance = index % 2 ? 0.22 : 0.5;
  return [0.5 + Math.cos(angle) * distance, 0.5 + Math.sin(angle) * distance];
});

/** Corners, in fractions of the box. */
const outlines = {
  diamond: [
    [0.5, 0],
    [1, 0.5],
    [0.5, 1],
    [0, 0.5],
  ] as UnitPoint[],
  polygon: [
    [0.5, 0],
    [1, 0.38],
    [0.82, 1],
    [0.18, 1],
    [0, 0.38],
  ] as UnitPoint[],
  star: starPoints,
};

export function drawShape(element: BcgShapeElement, box: Box, name: string): SvgNode[] {
  const { shape, fill, stroke, strokeWidth, metallic } = element;
  const { x, y, width, height } = box;
  // For lines and curves, which would be invisible without a stroke: the fill colour and a width
  // of 3 step in, the latter also for a width of 0.
  const line = { stroke: stroke ?? fill, strokeWidth: strokeWidth || 3 };
  const metal = metallic && metallic !== 'none' ? metallic : null;
  const metalId = `${name}-metal`;
  // A closed shape gets an outline only if both its colour and a width other than 0 are set.
  const look = {
    fill: metal ? `url(#${metalId})` : fill,
    ...(stroke && strokeWidth && { stroke, strokeWidth }),
  };
  const filled = (node: SvgNode) =>
    metal ? [svg('defs', {}, [metalGradient(metal, metalId)]), node] : [node];
  switch (shape) {
    case 'line': {
      // A box of less than a pixel means a level line: slanted, it would show a step.
      const fall = height < 1 ? 0 : height;
      return [svg('line', { x1: x, y1: y, x2: x + width, y2: y + fall, ...line })];
    }
    case 'curve': {
      // Runs from the bottom left to the top right corner, with the control point one height above
      // the box. In a box 100 high the curve climbs about 33 pixels beyond the top edge.
      const d = `M${x} ${y + height}Q${x + width / 2} ${y - height} ${x + width} ${y}`;
      // Its slanted ends would leave a gap at the card's edge.
      return [svg('path', { d, fill: 'none', strokeLinecap: 'square', ...line })];
    }
    case 'ellipse': {
      const [rx, ry] = [width / 2, height / 2];
      return filled(svg('ellipse', { cx: x + rx, cy: y + ry, rx, ry, ...look }));
    }
    case 'rect': {
      // At most half the shorter side: a radius of 80 in a box of 200 by 100 becomes 50, which
      // rounds the short ends fully.
      const rx = Math.min(element.radius ?? 0, width / 2, height / 2);
      return filled(svg('rect', { x, y, width, height, rx, ry: rx, ...look }));
    }
    case 'diamond':
    case 'polygon':
    case 'star': {
      const corners = outlines[shape].map(([px, py]) => `${x + px * width},${y + py * height}`);
      return filled(svg('polygon', { points: corners.join(' '), ...look }));
    }
    // Only icons are left here, so the shape is a valid key of their outlines. A new shape that is
    // no icon needs its own case above.
    default:
      return [drawIcon(icons[shape], element.iconColor ?? fill, box)];
  }
}

function drawIcon(d: string, stroke: string, { x, y, width, height }: Box): SvgNode {
  // Scales the stroke along with the outline: at 48 by 48 pixels its width of 2 becomes 4.
  const transform = `translate(${x} ${y}) scale(${width / 24} ${height / 24})`;
  const line = { strokeWidth: 2, strokeLinecap: 'round', strokeLinejoin: 'round' };
  return svg('path', { d, transform, fill: 'none', stroke, ...line });
}

function metalGradient(metal: keyof typeof metals, id: string): SvgNode {
  // Spreads the four colours evenly, at 0, 33.3, 66.7 and 100 percent.
  const stops = metals[metal].map((stopColor, place) =>
    svg('stop', { offset: `${(place * 100) / 3}%`, stopColor, stopOpacity: 1 }),
  );
  return svg('linearGradient', { id, x1: '0%', y1: '0%', x2: '100%', y2: '100%' }, stops);
}
