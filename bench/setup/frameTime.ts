/*
 * Counts the page's animation frames for 1.5 seconds: 90 frames give about 16.7 ms.
 */
import type { Page } from 'playwright-core';

/** Milliseconds between frames during `act`. */
export async function frameTime(page: Page, act: () => Promise<unknown>): Promise<number> {
  // Not awaited yet, so that `act` runs during the count.
  const measured = page.evaluate(async (duration) => {
    const start = performance.now();
    let frames = 0;
    while (performance.now() - start < duration) {
      await new Promise(requestAnimationFrame);
      frames += 1;
    }
    return (performance.now() - start) / frames;
  }, 1500);
  await act();
  return measured;
}
