const longestWork = 12;

/**
 * For work that would hold up the screen. Wait for the returned function between its steps: now and
 * then it lets the screen draw and fingers be felt.
 */
export function breather(): () => Promise<void> {
  let began = performance.now();
  return async () => {
    if (performance.now() - began < longestWork) return;
    await new Promise((resolve) => setTimeout(resolve));
    began = performance.now();
  };
}
