/*
 * Turns the background of a face into nodes that lie below its elements. A rectangle over the
 * whole card takes the plain colour or a gradient, and a second one above it repeats the pattern's
 * tile. Definition and reference share one id, which starts with the given name.
 */
import type { BcgBackgroundDesign, BcgCardFace, BcgPatternDesign } from '../document';
import { type SvgNode, svg } from './svgNode';

interface Size {
  width: number;
  height: number;
}

/** The colour or gradient of a face, and its pattern. */
export function drawBackground(face: BcgCardFace, size: Size, name: string): SvgNode[] {
  const { background, backgroundOpacity = 1, backgroundDesign, patternDesign } = face;
  const cover = ({ width, height }: Size) => ({ x: 0, y: 0, width, height });
  const gradientId = `${name}-background`;
  const patternId = `${name}-pattern`;
  const fill = backgroundDesign ? `url(#${gradientId})` : background;
  return [
    ...(backgroundDesign ? [svg('defs', {}, [gradient(backgroundDesign, gradientId)])] : []),
    svg('rect', { ...cover(size), fill, fillOpacity: backgroundOpacity }),
    ...(patternDesign
      ? [
          svg('defs', {}, [tile(patternDesign, patternId)]),
          svg('rect', {
            ...cover(size),
            fill: `url(#${patternId})`,
            fillOpacity: patternDesign.opacity,
          }),
        ]
      : []),
  ];
}

function gradient({ type, angle, stops }: BcgBackgroundDesign, id: string): SvgNode {
  const children = stops.map(({ color, offset, opacity }) =>
    svg('stop', { offset: `${offset * 100}%`, stopColor: color, stopOpacity: opacity }),
  );
  // The angle plays no part here. A radius of 70% nearly reaches the corners, which lie 70.7% from
  // the middle.
  if (type === 'radial') {
    const middle = { cx: '50%', cy: '50%', fx: '50%', fy: '50%' };
    return svg('radialGradient', { id, ...middle, r: '70%' }, children);
  }
  // The ends lie opposite each other around the middle, in percent of the rectangle: 0 degrees
  // gives x from 0% to 100% with y at 50%, and 90 degrees gives y from 0% to 100%.
  const radians = (angle * Math.PI) / 180;
  const [across, down] = [50 * Math.cos(radians), 50 * Math.sin(radians)];
  const ends = {
    x1: `${50 - across}%`,
    y1: `${50 - down}%`,
    x2: `${50 + across}%`,
    y2: `${50 + down}%`,
  };
  return svg('linearGradient', { id, ...ends }, children);
}

function tile(design: BcgPatternDesign, id: string): SvgNode {
  const { size } = design;
  // In user space the tile is measured in card pixels, whatever the size of the rectangle it
  // fills.
  const area = { x: 0, y: 0, width: size, height: size, patternUnits: 'userSpaceOnUse' };
  return svg('pattern', { id, ...area }, [motif(design)]);
}

function motif({ type, size, color }: BcgPatternDesign): SvgNode {
  const half = size / 2;
  const path = (d: string, thinness: number) =>
    svg('path', { d, fill: 'none', stroke: color, strokeWidth: size / thinness });
  switch (type) {
    case 'dots':
      return svg('circle', { cx: half, cy: half, r: size / 10, fill: color });
    case 'stripes':
      return path(`M0 ${size}L${size} 0`, 12);
    case 'grid':
      return path(`M${size} 0V${size}H0`, 20);
    case 'waves':
      // T mirrors the control point: with size 40 the line rises towards 10,0, then falls towards
      // 30,40. It enters and leaves at half height, so neighbouring tiles join.
      return path(`M0 ${half}Q${size / 4} 0 ${half} ${half}T${size} ${half}`, 14);
  }
}
