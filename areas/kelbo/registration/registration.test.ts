/*
 * Checks rules that need no server: who may apply, who may edit, how typed professions are split
 * and judged, and what the record of an existing business says. Tables of input and expected
 * result drive most of it.
 */
import type { KelboOwnedBusiness } from '@/contract/kelbo/ownBusinesses';
import { areProfessions } from '@/contract/kelbo/professionalProfile';
import { existingRegistration } from './existingRegistration';
import { canPrepareKelboBusinessApplication, canPrepareKelboOwnerEdit } from './guards';
import { professionsIn } from './professionalProfile';

const later = new Date(Date.now() + 60_000).toISOString();
const earlier = new Date(Date.now() - 60_000).toISOString();

// A case id is required, together with either full verification or an active pop that hasn't
// expired. An expiry that isn't a date, such as "soon", counts as expired. A blank name fails
// whatever the access.
test.each([
  [true, { caseId: 'case', fullVerified: true }],
  [false, { fullVerified: true }],
  [true, { caseId: 'case', popActive: true, popExpiresAt: later }],
  [false, { caseId: 'case', popActive: true, popExpiresAt: earlier }],
  [false, { caseId: 'case', popActive: true, popExpiresAt: 'soon' }],
])('whether somebody may apply: %s with %j', (mayApply, access) => {
  expect(canPrepareKelboBusinessApplication('ann', 'Ann Ltd', 'Shops', access)).toBe(mayApply);
  expect(canPrepareKelboBusinessApplication('ann', ' ', 'Shops', access)).toBe(false);
});

// Spaces around the owner's id are ignored but its case counts, and a business without an id can't
// be edited.
test('only owners edit a business', () => {
  expect(canPrepareKelboOwnerEdit('ann', { id: '1', owner_user_id: ' ann ' })).toBe(true);
  expect(canPrepareKelboOwnerEdit('ann', { id: '1', owner_user_id: 'Ann' })).toBe(false);
  expect(canPrepareKelboOwnerEdit('ann', { owner_user_id: 'ann' })).toBe(false);
});

// The limit is 100 characters as people count them: 100 spools have a JavaScript length of 200 and
// still pass, while 101 letters fail. An empty list and names that differ just in case are invalid
// too.
test.each([
  ['Tailor\r\n\n  Embroiderer ', ['Tailor', 'Embroiderer'], true],
  ['Tailor\nTAILOR', ['Tailor', 'TAILOR'], false],
  [' \n', [], false],
  ['🧵'.repeat(100), ['🧵'.repeat(100)], true],
  ['a'.repeat(101), ['a'.repeat(101)], false],
])('professions in %j', (text, professions, isValid) => {
  expect(professionsIn(text)).toEqual(professions);
  expect(areProfessions(professions)).toBe(isValid);
});

const business = (verification_level: string, status: string): KelboOwnedBusiness =>
  ({
    id: '1',
    owner_user_id: 'ann',
    legal_name: ' ',
    country_code: 'NG',
    verification_level,
    policy_updates: [{ status }],
  }) as unknown as KelboOwnedBusiness;

test.each([
  ['business-verified', 'accepted', undefined],
  ['business-verified', 'required', 'Approved · policy update required'],
  ['revoked', 'submitted', 'Revoked · historical registration'],
  ['pending', 'superseded', 'Awaiting Ridaviv Ozozaz review'],
])('the record of a business that is %s, with an update that is %s', (level, status, label) => {
  expect(existingRegistration('ann', business(level, status))?.status).toBe(label);
  expect(existingRegistration('eve', business(level, status))).toBeNull();
});

// The legal name of this business is a single space; it must come out as null, not as a blank
// value.
test('the record invents nothing', () => {
  const [identity] = existingRegistration('ann', business('pending', 'required'))?.sections ?? [];
  expect(identity?.filter(({ value }) => value !== null)).toEqual([
    { label: 'Country of registration', value: 'Nigeria' },
  ]);
});
