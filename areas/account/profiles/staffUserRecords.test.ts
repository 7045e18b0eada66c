/*
 * Checks where a staff record takes its values from when columns are null, empty or missing: from
 * the metadata copy, from the other status or from the default.
 */
import { denormalizeStaffUser } from './staffUserRecords';

test.each([
  ['roles from the copy', { commander_roles: null }, { commander_roles: ['copied'] }],
  ['no roles from an empty list', { commander_roles: [] }, { commander_roles: [] }],
  ['a status from the copy', { commander_status: '' }, { commander_status: 'copied' }],
  [
    'one status for both',
    { admin_status: 'approved', metadata: {} },
    { commander_status: 'approved' },
  ],
  ['none at all', { metadata: null }, { commander_status: 'none', admin_status: 'none', uid: '' }],
])('a staff row gives %s', (_, row, expected) => {
  const metadata = { commanderRoles: ['copied'], commanderStatus: 'copied' };
  // The case is spread last, so one with its own metadata replaces the copies above.
  const record = denormalizeStaffUser({ metadata, ...row });
  expect(record).toMatchObject(expected);
  // Without a maximum, the key is left out altogether and not set to undefined.
  expect(record).not.toHaveProperty('max_super_commanders');
});
