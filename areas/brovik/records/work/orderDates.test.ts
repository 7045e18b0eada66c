import { formatOrderDateMs, parseOrderDateToMs } from './orderDates';

test('a due date is the same day in every time zone, and as people write it', () => {
  const midnight = Date.UTC(2027, 2, 5);
  expect(['05/03/2027', '5/3/2027', '2027-03-05'].map(parseOrderDateToMs)).toEqual(
    Array(3).fill(midnight),
  );
  // Rows from phones that stored their own midnight: in Lagos, New York and Auckland.
  for (const offset of [0, -1, 5, -12]) {
    expect(formatOrderDateMs(midnight + offset * 3_600_000, '')).toBe('05/03/2027');
  }
  expect([parseOrderDateToMs('soon'), parseOrderDateToMs('31/02/2027')]).toEqual([null, null]);
});
