/*
 * Sends touch events over a Chromium DevTools session, so pressing, dragging and lifting are
 * separate steps, with `down` before `move` and `up`. Lifting passes no points, as the protocol
 * expects an empty list for `touchEnd`.
 */
import type { Page } from 'playwright-core';

interface Finger {
  down(x: number, y: number): Promise<void>;
  move(x: number, y: number): Promise<void>;
  up(): Promise<void>;
}

/** A finger on the screen that can also stay down. */
export async function fingerOn(phone: Page): Promise<Finger> {
  const devtools = await phone.context().newCDPSession(phone);
  const touch = async (
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    ...points: [number, number][]
  ) => {
    const touchPoints = points.map(([x, y]) => ({ x, y }));
    await devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  return {
    down: (x, y) => touch('touchStart', [x, y]),
    move: (x, y) => touch('touchMove', [x, y]),
    up: () => touch('touchEnd'),
  };
}
