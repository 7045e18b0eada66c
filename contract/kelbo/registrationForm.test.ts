/*
 * These tests pin what a registration form reports as missing, by field key and by kind of paper,
 * and in which order. They call the form's functions directly with small partial forms, so a case
 * names just the values that matter to it. The last test checks the country list.
 */
import { REGISTRATION_COUNTRIES } from '../countries';
import { OTHER } from './registrationChoices';
import { completedSections, missingForSection, requiredEvidence } from './registrationForm';

const contact = {
  email: 'ada@example.com',
  phone: '1',
  address: 'a',
  city: 'b',
  state: 'c',
  sameAddress: true,
};

// Each row holds a section index, a form and the keys expected to be missing. The e-mail pattern
// refuses whitespace, so the row with a trailing blank needs the value trimmed before the check.
test.each([
  ['an empty form', 0, {}, ['legalName', 'entity', 'country']],
  [
    'an entity in their own words, which stands in a register',
    0,
    { legalName: 'Ada', entity: OTHER },
    ['country', 'customEntity', 'authority', 'regNumber', 'incorporated'],
  ],
  [
    'an informal business, with blanks for a name',
    0,
    { legalName: ' ', entity: 'Informal / unregistered business', country: 'NG' },
    ['legalName'],
  ],
  ['a category of their own', 1, { industry: OTHER, category: OTHER }, ['customCategory']],
  ['a complete address', 2, contact, []],
  ['another operational address', 2, { ...contact, sameAddress: false }, ['operationAddress']],
  ['a blank after the e-mail', 2, { ...contact, email: 'ada@example.com ' }, []],
  ['no e-mail', 2, { ...contact, email: '' }, ['email']],
  ['a text for a yes', 6, { declaration: 'true' }, ['declaration']],
])('%s', (_name, section, form, missing) => {
  expect(missingForSection(section, form, [])).toEqual(missing);
});

test('only files that have arrived count, and a new form has one complete section', () => {
  const form = { entity: 'Partnership' };
  expect(requiredEvidence(form)).toEqual(['legal', 'authority', 'address']);
  const evidence = [
    { slot: 'legal', upload_state: 'received_unreviewed' },
    { slot: 'address', upload_state: 'awaiting_upload' },
  ];
  expect(missingForSection(5, form, evidence)).toEqual(['authority', 'address']);
  // The complete one is section 4, whose fields are all optional.
  expect(completedSections({ sameAddress: true }, [])).toBe(1);
});

test('countries stand in the order of their code units', () => {
  const names = REGISTRATION_COUNTRIES.map(({ label }) => label);
  expect(new Set(names).size).toBe(249);
  // "R" (0x52) sorts before "e" (0x65), and "Å" (0xC5) after the ASCII letters; a locale-aware
  // sort would give another order.
  expect(names.indexOf('DR Congo')).toBe(names.indexOf('Denmark') - 1);
  expect(names.at(-1)).toBe('Åland Islands');
});
