/*
 * Checks zooming about a point, moving, and the limits of both.
 */
import { notZoomed, zoomBy } from './zoom';

const size = { width: 400, height: 800 };
const corner = { x: 0, y: 0 };
const middle = { x: 200, y: 400 };

test('what lies under the fingers stays there, and the edges stay in reach', () => {
  const twice = zoomBy(notZoomed, 2, corner, corner, size);
  expect(twice).toEqual({ scale: 2, x: 200, y: 400 });
  // At scale 2 the reach sideways is 400 / 2 = 200, so x stays at 200 instead of 250.
  expect(zoomBy(twice, 1, corner, { x: 50, y: -50 }, size)).toEqual({ scale: 2, x: 200, y: 350 });
  expect(zoomBy(twice, 10, middle, middle, size).scale).toBe(4);
  expect(zoomBy(twice, 0.1, middle, middle, size)).toEqual(notZoomed);
});
