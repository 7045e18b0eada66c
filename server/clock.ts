/** How far the server's clock is ahead of the phone's, in milliseconds. */
let lead = 0;

/** In milliseconds: answers name the time in whole seconds, and take a moment to arrive. */
const tolerance = 3000;

/** Learns the server's time from any of its answers. Browsers hide it on pages of other servers. */
export function noteServerTime({ headers }: Response): void {
  const measured = Date.parse(headers.get('date') ?? '') - Date.now();
  if (Math.abs(measured - lead) > tolerance) lead = measured;
}

/**
 * The time in milliseconds, for comparing it with times from the server or other phones: this
 * phone's own clock may be wrong.
 */
export const serverNow = (): number => Date.now() + lead;
