interface Point {
  x: number;
  y: number;
}

/** How far something is enlarged and moved, from its middle. */
export interface Zoom extends Point {
  scale: number;
}

export const notZoomed: Zoom = { scale: 1, x: 0, y: 0 };
const maxScale = 4;

interface Size {
  width: number;
  height: number;
}

const clamp = (value: number, reach: number) => Math.min(Math.max(value, -reach), reach);

/** The same within its limits: what is enlarged still fills its place. */
function held({ scale: wanted, x, y }: Zoom, { width, height }: Size): Zoom {
  const scale = Math.min(Math.max(wanted, 1), maxScale);
  return {
    scale,
    x: clamp(x, (width * (scale - 1)) / 2),
    y: clamp(y, (height * (scale - 1)) / 2),
  };
}

/** What was under the first point comes under the second one, larger or smaller by the factor. */
export function zoomBy(before: Zoom, factor: number, from: Point, to: Point, size: Size): Zoom {
  const { scale } = held({ ...before, scale: before.scale * factor }, size);
  const growth = scale / before.scale;
  const shift = (start: number, end: number, offset: number, side: number) =>
    end - side / 2 - growth * (start - side / 2 - offset);
  return held(
    {
      scale,
      x: shift(from.x, to.x, before.x, size.width),
      y: shift(from.y, to.y, before.y, size.height),
    },
    size,
  );
}
