/** How far the server's clock is ahead of the phone's, in milliseconds. */
let lead = 0;

/** An answer names the second in which it was written. */
const second = 1000;

/**
 * Corrects the lead by an answer, as far as that is certain: it was written between the request and
 * now. Browsers hide its time from pages of another server.
 */
export function noteServerTime({ headers }: Response, askedAt: number): void {
  const time = Date.parse(headers.get('date') ?? '');
  if (!time) return;
  lead = Math.min(Math.max(lead, time - Date.now()), time + second - askedAt);
}

/**
 * The time in milliseconds, for comparing it with times from the server or other phones: this
 * phone's own clock may be wrong.
 */
export const serverNow = (): number => Date.now() + lead;
