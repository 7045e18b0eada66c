import type { InkPoint } from '@/contract/cards/document';

export const inkArea = { width: 320, height: 180 };
export const inkColours = ['#EDBD69', '#07152C', '#176C88', '#A52B52'];
export const inkWidths = [2, 4, 7, 11];

const mostStrokes = 64;
const mostPoints = 512;
/** A finger that moves less, in parts of the area, adds nothing. */
const leastStep = 0.003;

const share = (position: number, whole: number) =>
  Number(Math.min(1, Math.max(0, position / whole)).toFixed(5));

export const inkPoint = (x: number, y: number): InkPoint => [
  share(x, inkArea.width),
  share(y, inkArea.height),
];

export function withPoint(stroke: InkPoint[], point: InkPoint): InkPoint[] {
  const last = stroke.at(-1);
  if (!last || stroke.length >= mostPoints) return stroke;
  const way = Math.hypot(point[0] - last[0], point[1] - last[1]);
  return way < leastStep ? stroke : [...stroke, point];
}

/** A tap leaves a dot: a line from the point to itself. */
export function withStroke(strokes: InkPoint[][], stroke: InkPoint[]): InkPoint[][] {
  const [first] = stroke;
  if (!first || strokes.length >= mostStrokes) return strokes;
  return [...strokes, stroke.length === 1 ? [first, first] : stroke];
}
