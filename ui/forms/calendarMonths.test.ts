/*
 * Checks that moving by a month or to another year shortens the date where needed and keeps to the
 * range.
 */
import { stepMonth, withYear } from './calendarMonths';

/**
 * Both ends lie within a month, but only months are limited: 1900-03-02 and 2026-08-31 are
 * expected below.
 */
const range = { earliest: '1900-03-15', latest: '2026-08-06' };

test.each([
  ['2024-01-31', 1, '2024-02-29'],
  ['2025-12-31', 1, '2026-01-31'],
  ['2026-01-05', -1, '2025-12-05'],
  // Beyond the range
  ['2026-08-06', 1, '2026-08-06'],
  ['1900-03-31', -1, '1900-03-31'],
] as const)('%s and %s month is %s', (day, step, next) =>
  expect(stepMonth(day, step, range)).toBe(next),
);

test.each([
  ['2024-02-29', 2023, '2023-02-28'],
  ['1999-12-31', 2026, '2026-08-31'],
  ['1999-01-02', 1900, '1900-03-02'],
])('%s in %s is %s', (day, year, next) => expect(withYear(day, year, range)).toBe(next));
