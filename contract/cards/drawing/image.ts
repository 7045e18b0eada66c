/*
 * Places a picture in its box with fit, zoom and offsets, and crops it where it may reach beyond;
 * an asset without a picture gives a dashed frame.
 */
import type { BcgImageElement } from '../document';
import { type Box, middleOf } from '../geometry';
import type { DrawingPlace } from './place';
import { type SvgNode, svg } from './svgNode';

export function drawImage(element: BcgImageElement, box: Box, place: DrawingPlace): SvgNode[] {
  const href = place.imageUris[element.assetId];
  if (!href) return [missingPicture(box)];
  const { imageFit, imageMask, cropOffsetX = 0, cropOffsetY = 0 } = element;
  const zoom = element.cropZoom || 1;
  // Zooming makes the picture overflow its box; the offsets move it by up to half of that.
  const [overflowX, overflowY] = [(box.width * (zoom - 1)) / 2, (box.height * (zoom - 1)) / 2];
  // With x 100, width 200 and zoom 2 the overflow is 100: offset 0 puts the left edge at 0, offset
  // 1 at 100 and offset -1 at -100. Without zoom the offsets change nothing.
  const picture = svg('image', {
    href,
    x: box.x - overflowX + cropOffsetX * overflowX,
    y: box.y - overflowY + cropOffsetY * overflowY,
    width: box.width * zoom,
    height: box.height * zoom,
    preserveAspectRatio: imageFit === 'cover' ? 'xMidYMid slice' : 'xMidYMid meet',
  });
  const isRound = imageMask === 'circle';
  if (!isRound && imageFit !== 'cover' && zoom <= 1) return [picture];
  const id = `${place.name}-crop`;
  const { x: cx, y: cy } = middleOf(box);
  // The circle takes the shorter side: a box of 200 by 100 gets a radius of 50 about its middle.
  const crop = isRound
    ? svg('circle', { cx, cy, r: Math.min(box.width, box.height) / 2 })
    : svg('rect', { ...box });
  return [
    svg('defs', {}, [svg('clipPath', { id }, [crop])]),
    svg('g', { clipPath: `url(#${id})` }, [picture]),
  ];
}

const missingPicture = (box: Box): SvgNode =>
  svg('rect', { ...box, fill: '#CBD5E1', stroke: '#64748B', strokeDasharray: '8 6' });
