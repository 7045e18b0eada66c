/*
 * Checks the plain functions behind the client book: phone numbers split into country and local
 * number, colleagues merged into the list of people, search, measuring sheets, typed lengths, and
 * the merge of measurements taken on two phones. Records are built in memory with changedClient,
 * and each expectation compares a returned value. The tables hold the cases where a rule could go
 * either way.
 */
import { changedClient } from '../records/people/clients';
import type { BrovikColleagueEntry } from './book/colleagues';
import { findPeople, isColleague, peopleOf } from './book/people';
import { phoneParts } from './book/phoneCountry';
import { lengthIn } from './measurements/lengthIn';
import { type Measured, mergedMeasurements } from './measurements/merged';
import { sheetOf } from './measurements/worksheet';

const person = (id: string, fields: object) => changedClient(undefined, id, { ...fields });

/**
 * Builds a colleague as a link supplies it. The id starts with "link-", so a test can tell this
 * entry from a record of the book with the same uid.
 */
const linked = (uid: string, shopId: string) =>
  ({
    ...person(`link-${uid}`, { name: `Shop of ${uid}`, uid, type: 'Business Colleague' }),
    isB2BColleague: true,
    authoritativeBusinessUid: uid,
    shopId,
  }) as BrovikColleagueEntry;

// The prefix in the number outranks the chosen country: +233 gives GH though NG was chosen. The
// longer +1876 gives JM, while +1555 stays US. A zero before the local number is dropped, as in
// 0803… and in 2330241234567.
test.each([
  ['+2348031234567', '', 'NG', '8031234567'],
  ['08031234567', '', 'NG', '8031234567'],
  ['234 803 123 4567', 'NG', 'NG', '8031234567'],
  ['+18761234567', '', 'JM', '1234567'],
  ['+15551234567', 'US', 'US', '5551234567'],
  ['+2330241234567', 'NG', 'GH', '241234567'],
])('the number %s (%s) belongs to %s', (phone, chosen, key, local) => {
  expect(phoneParts(phone, chosen)).toEqual({ key, local });
});

test('a business that the book holds is listed once, and found by its shop id', () => {
  const book = [
    person('1', { name: 'Ada', uid: 'ada', type: 'Colleague' }),
    person('2', { name: 'Bọ́lá', phone: '+2348035550117' }),
  ];
  // Ada's uid is in the book already, so her link adds no second entry. Only cyn is appended,
  // after the people of the book.
  const people = peopleOf(book, [linked('ada', 'SHOP-ADA-0001'), linked('cyn', 'SHOP-CYN-0002')]);
  expect(people.map(({ id }) => id)).toEqual(['1', '2', 'link-cyn']);
  expect(people.map(isColleague)).toEqual([true, false, true]);
  // Of cyn's fields only the shop id contains "cyn-0", and it is matched whatever the case.
  expect(findPeople(people, 'cyn-0').map(({ id }) => id)).toEqual(['link-cyn']);
  // Accents and dots below are ignored, so plain letters find the name.
  expect(findPeople(people, 'bola').map(({ id }) => id)).toEqual(['2']);
  // The typed 0 stands for the 234 of the stored number, and the space is skipped.
  expect(findPeople(people, '0803 555').map(({ id }) => id)).toEqual(['2']);
});

test('everybody is measured on a sheet of their own', () => {
  const ada = person('1', { measurements: [{ label: 'Hip', value: '40', unit: 'inch' }] });
  const drafts = { 1: { entries: [{ label: 'Hip', value: '41' }], unit: 'inch' as const } };
  // A draft wins over the stored 40, and is handed back as the same object, hence toBe.
  expect(sheetOf(ada, drafts, [], 'inch')).toBe(drafts[1]);
  // Stored entries keep the inch they were taken in, whatever unit is passed.
  expect(sheetOf(ada, {}, [], 'cm')).toEqual({ entries: ada.measurements, unit: 'inch' });
  // The drafts hold only person 1, so person 2 gets six blank fields and none of the typed 41.
  const other = sheetOf(person('2', {}), drafts, [], 'inch');
  expect(other.entries.map(({ value }) => value)).toEqual(['', '', '', '', '', '']);
});

// "441/2" could mean 44½ or 441 halves, so it gives null instead of a guess.
test.each([
  ['42', 42],
  ['42,5', 42.5],
  ['44½', 44.5],
  [' 44 1/2 ', 44.5],
  ['¾', 0.75],
  ['441/2', null],
  ['about 44', null],
  ['', null],
])('“%s” is read as %s', (typed, length) => {
  expect(lengthIn(typed)).toBe(length);
});

test('what two phones have measured of one client is kept field by field, in the unit chosen last', () => {
  const list = (values: Record<string, string>, unit: 'cm' | 'inch' = 'cm') => ({
    unit,
    entries: Object.entries(values).map(([label, value]) => ({ label, value, unit })),
  });
  // The order is what this phone started from, what was typed on it, and what is stored by now.
  const merge = (...lists: [Measured, Measured, Measured]) => mergedMeasurements(...lists, 'label');
  const before = list({ Hip: '90', Waist: '70', Neck: '38', Calf: '35' });
  const typed = list({ Hip: '92', Waist: '70', Neck: '38', Arm: '60' });
  const stored = list({ Hip: '91', Waist: '72', Calf: '35', Wrist: '16' });
  const both = list({ Hip: '92', Waist: '72', Arm: '60', Wrist: '16' });
  // Hip changed on both sides, and the typed 92 wins. Waist changed only in the store, so 72
  // stays. Neck was removed there and Calf here, so both go, while Arm and Wrist are additions and
  // both stay. In the next case the typed values are converted: 92 / 2.54 gives 36.2, and 60 /
  // 2.54 gives 23.6.
  expect(merge(before, typed, stored)).toEqual(both);
  // The other phone measures in inches by now.
  expect(merge(before, typed, list({ Hip: '35.4', Waist: '28', Neck: '15' }, 'inch'))).toEqual(
    list({ Hip: '36.2', Waist: '28', Neck: '15', Arm: '23.6' }, 'inch'),
  );
  // This one does.
  expect(merge(list({ Hip: '90' }), list({ Hip: '35' }, 'inch'), list({ Hip: '90' }))).toEqual(
    list({ Hip: '35' }, 'inch'),
  );
  // Both have begun with an empty sheet.
  const [hip, waist] = [list({ Hip: '92', Waist: '' }), list({ Hip: '', Waist: '72' })];
  // A blank that was blank before is no change, so it doesn't erase what the other phone has
  // entered.
  expect(merge(list({}), hip, waist)).toEqual(list({ Hip: '92', Waist: '72' }));
});
