import { fieldsOf } from '../fields';

const defaultFallback = 'Something went wrong. Please try again.';

// "fetch failed: java.net.…" is how a phone says it.
const noConnection =
  /network request failed|failed to fetch|fetch failed: (?!.*timeout)|networkerror|network error|internet connection|offline/i;

export const noConnectionText = 'No internet connection. Check your connection and try again.';
export const lateText = 'The request is taking too long. Check your connection and try again.';

/** The first entry that a text matches says what is shown in its place. */
const plainWords: [pattern: RegExp, text: string][] = [
  [noConnection, noConnectionText],
  [/timeout|timed out|taking too long|\baborted\b/i, lateText],
  [
    /call_already_in_progress|call already in progress/i,
    'Call already in progress. End your current call before starting another one.',
  ],
  [/storage upload failed \(413\)/i, 'This file is too large.'],
  [/storage upload failed/i, 'The file could not be stored. Please try again.'],
  // The database names the type of its column.
  [/numeric field overflow|\bout of range( for type [\w ]+)?$/i, 'This number is too large.'],
  [/value too long for type/i, 'This text is too long.'],
  // The database names the table.
  [/row-level security|permission denied/i, "You don't have access to this."],
];

const technicalTexts = [
  /^(type|reference|syntax|range)?error:/i,
  /\b(jwt|sql|postgres|supabase|fetch|rpc|http \d{3}|status code|stack trace|schema cache|undefined is not|native module)\b/i,
  /\bcannot read propert/i,
  /<(!doctype|html|head|body)\b/i,
  // The database names its own parts.
  /\b(violates [\w- ]+ constraint|invalid input syntax|date\/time field value out of range|(relation|column|function) \S+ does not exist)\b/i,
];

function textOfError(raised: unknown): string {
  // The database's client throws plain objects.
  const text = raised instanceof Error ? raised : (fieldsOf(raised).message ?? raised);
  return String(text || '').trim();
}

/** The phone had no connection. */
export const isConnectionError = (raised: unknown): boolean =>
  noConnection.test(textOfError(raised));

/** Turns what went wrong into words for people; texts that were written for people stay as they are. */
export function sanitizeUserFacingError(raised: unknown, fallback = defaultFallback): string {
  const trimmed = textOfError(raised);
  if (!trimmed) return fallback;
  const known = plainWords.find(([pattern]) => pattern.test(trimmed));
  if (known) return known[1];
  return technicalTexts.some((pattern) => pattern.test(trimmed)) ? fallback : trimmed;
}
