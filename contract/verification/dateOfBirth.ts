export const earliestBirthYear = 1900;

const dayPattern = /^(\d{4})-(\d{2})-(\d{2})$/;

/** The day that YYYY-MM-DD names, or null when nobody alive can be born then. Days are local ones. */
export function parseDob(text: string, now = new Date()): Date | null {
  const [year = 0, month = 0, day = 0] = (dayPattern.exec(text) ?? []).slice(1).map(Number);
  const date = new Date(year, month - 1, day);
  // A day that doesn't exist becomes one of the next month.
  const isReal = date.getMonth() === month - 1 && date.getDate() === day;
  return isReal && year >= earliestBirthYear && date <= now ? date : null;
}
