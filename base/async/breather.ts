const maxBlockingTime = 12;

/**
 * For long calculations: await the returned function between steps, so that the screen stays
 * responsive.
 */
export function breather(): () => Promise<void> {
  let began = performance.now();
  return async () => {
    if (performance.now() - began < maxBlockingTime) return;
    await new Promise((resolve) => setTimeout(resolve));
    began = performance.now();
  };
}
