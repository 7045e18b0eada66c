/*
 * Checks how the filter and the search work together on one entry.
 */
import { matchesAudit } from './auditViewer';

const entry = {
  id: '1',
  action: 'role_assigned',
  module: 'governance',
  summary: 'Opened the Showcase of Aso Stitches',
  commanderName: 'Tunde Bakare',
};

// 'case' finds the entry only through "Showcase" in its summary. A blank search excludes nothing,
// but both conditions have to hold.
test.each<[Parameters<typeof matchesAudit>[1]['filter'], search: string, isFound: boolean]>([
  ['all', '  ', true],
  ['case', '', true],
  ['cofra', '', false],
  ['all', ' TUNDE ', true],
  ['case', 'nobody', false],
])('filter "%s" with the search "%s"', (filter, search, isFound) => {
  expect(matchesAudit(entry, { filter, search })).toBe(isFound);
});
