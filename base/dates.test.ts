/*
 * Checks how days are read and shown, and how seconds are counted down. What depends on a certain
 * time zone runs in a Node process of its own; the other cases run in the zone of the machine and
 * build their moments from local dates.
 */
import { execFileSync } from 'node:child_process';

import {
  type Day,
  formatDay,
  formatRecent,
  formatShortDay,
  formatTimeOrDay,
  parseDay,
  secondsUntil,
  typedDay,
} from './dates';

test.each<[string, Day | null]>([
  // The third of November, never the eleventh of March.
  ['03/11/2026', '2026-11-03'],
  [' 3/1/2026 ', '2026-01-03'],
  ['29/02/2028', '2028-02-29'],
  ['2026-11-03', '2026-11-03'],
  ['29/02/2026', null],
  ['31/04/2026', null],
  ['11/13/2026', null],
  ['03/11/26', null],
  ['2026-11-03T10:00:00Z', null],
  ['', null],
])('“%s” is read as %s', (text, day) => expect(parseDay(text)).toBe(day));

/** Jest can't change the time zone of its own process. */
const runIn = (zone: string, script: string): string =>
  execFileSync(process.execPath, ['--import', 'tsx', '-e', script], {
    env: { ...process.env, TZ: zone },
    encoding: 'utf8',
  }).trim();

test('a due date is the same day west of Greenwich', () => {
  // Midnight of 3 November in UTC is still Monday the 2nd in Los Angeles, so a day taken for a
  // moment in UTC would be shown one day early.
  const script = `const { dayOf, startOfDay, dateFormat } = require('./base/dates.ts');
    console.log(dayOf(startOfDay('2026-11-03')), dateFormat({ weekday: 'long' }, 'en')('2026-11-03'))`;
  expect(runIn('America/Los_Angeles', script)).toBe('2026-11-03 Tuesday');
  expect(typedDay('2026-11-03')).toBe('03/11/2026');
});

test('after a flight, times are those of the place', () => {
  // Both zones go through one `format`, which keeps its `Intl.DateTimeFormat` from the first call
  // and must still follow the clock. 23:30 UTC is 00:30 on the 4th in Lagos and 18:30 on the 3rd
  // in Toronto.
  const script = `const { dateFormat } = require('./base/dates.ts');
    const format = dateFormat({ day: 'numeric', hour: '2-digit', minute: '2-digit' }, 'en-GB');
    const shown = ['Africa/Lagos', 'America/Toronto'].map((zone) => {
      process.env.TZ = zone;
      return format('2026-11-03T23:30:00Z');
    });
    console.log(shown.join(' | '))`;
  expect(runIn('Africa/Lagos', script)).toBe('4, 00:30 | 3, 18:30');
});

test('what was recently has its time, and what is no date shows nothing', () => {
  // Months count from 0: 10 is November and 9 is October.
  const now = new Date(2026, 10, 3, 9, 24).getTime();
  const at = (...date: [number, number, number]) => new Date(...date, 8, 12).getTime();
  expect(formatRecent(at(2026, 10, 3), now)).toMatch(/^Today, 0?8:12/);
  expect(formatRecent(at(2026, 9, 28), now)).toMatch(/Oct.*, 0?8:12/);
  expect(formatRecent(at(2025, 9, 28), now)).toBe(formatDay('2025-10-28'));
  expect(formatTimeOrDay(at(2026, 10, 3), now)).toMatch(/^0?8:12/);
  expect(formatTimeOrDay(at(2026, 9, 28), now)).toBe(formatShortDay('2026-10-28'));
  // 0 counts as no date, not as the start of 1970.
  expect([undefined, null, '', 0, NaN, 'soon'].map(formatDay).join('')).toBe('');
});

test('a countdown ends when the time has come', () => {
  // A second that has begun counts whole: 2001 ms give 3, 2000 give 2.
  expect([2001, 2000, 1, 0, -5].map((time) => secondsUntil(time, 0))).toEqual([3, 2, 1, 0, 0]);
});
