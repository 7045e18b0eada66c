/*
 * Returns a gesture of four pulls, each dragging the finger 400 pixels down in steps of 50, with a
 * pause after each.
 */
import type { Page } from 'playwright-core';

import { fingerOn } from '@/e2e/finger';

/** Scrolls towards the top by finger. */
export async function scrolling(page: Page) {
  const finger = await fingerOn(page);
  return async () => {
    for (let pull = 0; pull < 4; pull++) {
      await finger.down(200, 200);
      for (let y = 250; y <= 600; y += 50) await finger.move(200, y);
      await finger.up();
      await page.waitForTimeout(200);
    }
  };
}
