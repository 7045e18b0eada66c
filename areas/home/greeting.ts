/** By the phone's local time. */
export function greetingAt(time: Date): string {
  const hour = time.getHours();
  if (hour < 12) return 'Good morning';
  return hour < 17 ? 'Good afternoon' : 'Good evening';
}

/** "Tuesday 3 November" */
export const longDate = (time: Date): string =>
  time.toLocaleDateString('en-GB', { weekday: 'long', day: 'numeric', month: 'long' });
