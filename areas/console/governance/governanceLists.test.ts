/*
 * Checks the order of a queue: 'Closed' counts as done despite its capital, and a row without a
 * status counts as open.
 */
import { openFirst } from './governanceLists';

test('what is done comes after what still needs somebody, the newest first', () => {
  const rows = [
    { id: 'closed today', status: 'Closed', createdAt: '2026-05-04T09:00:00Z' },
    { id: 'old', status: 'open', createdAt: '2026-01-01T09:00:00Z' },
    { id: 'new', createdAt: '2026-05-03T09:00:00Z' },
  ];
  expect(rows.sort(openFirst).map(({ id }) => id)).toEqual(['new', 'old', 'closed today']);
});
