export const earliestBirthYear = 1900;

const dayPattern = /^(\d{4})-(\d{2})-(\d{2})$/;

/** Parses YYYY-MM-DD as a local day. Null if it isn't a day between 1900 and today. */
export function parseDob(text: string, now = new Date()): Date | null {
  const [year = 0, month = 0, day = 0] = (dayPattern.exec(text) ?? []).slice(1).map(Number);
  const date = new Date(year, month - 1, day);
  // Days that don't exist roll over into the next month.
  const isReal = date.getMonth() === month - 1 && date.getDate() === day;
  return isReal && year >= earliestBirthYear && date <= now ? date : null;
}
