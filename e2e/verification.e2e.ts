/*
 * Takes one person through proving her identity, with staff decisions made by dev actions between
 * her steps: sent back once, rejected, then verified. The helpers follow the screens in order, and
 * `proveResidence` and `submit` run twice because the residence is what has to be corrected. A
 * request for a contact frames the whole: it can't go out at the start, and must go out at the end
 * with the same person still chosen.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('verification');

/**
 * Waits for a heading, not for any text, so a title that is merely mentioned on the screen before
 * does not count.
 */
const see = (phone: Page, title: string | RegExp) =>
  phone.getByRole('heading', { name: title }).waitFor();

const openRow = (phone: Page, label: string) => phone.getByText(label, { exact: true }).tap();

async function askForContact(phone: Page, name: string) {
  await press(phone, 'Manage Contacts');
  await press(phone, 'ADD CONTACT');
  await phone.getByPlaceholder('Type a name, username or phone...').fill(name);
  await phone.getByRole('button', { name }).tap();
  await press(phone, 'SEND CONTACT REQUEST');
}

/**
 * Stands in the order of the screens, as each question is awaited before the next. The pattern
 * finds the heading and, for typed answers, the text box too. An empty answer means that nothing
 * is typed: the question is skipped or, for the birth date, answered with a picker.
 */
const answers: [question: RegExp, answer: string][] = [
  [/Given Name/, 'Amara'],
  [/legal surname/, 'Nwosu'],
  [/other legal names/, ''],
  [/date of birth/, ''],
  [/nationality/, 'Nigeria'],
  [/country do you live in/, 'ng'],
  [/sex is recorded/, 'Female'],
];

/** Found by its name or code. */
async function chooseNigeria(phone: Page, field: RegExp | string, typed: string) {
  await phone.getByRole('button', { name: field }).tap();
  await phone.getByPlaceholder('Search by name or code').fill(typed);
  await phone.getByRole('radio', { name: /Nigeria/ }).tap();
  await phone.getByText('Nigeria (NG)').waitFor();
}

async function answerQuestions(phone: Page) {
  for (const [question, answer] of answers) {
    await see(phone, question);
    // The pattern is tested against a fixed text to find out which question this is. `/date of
    // birth/` matches here, while `/nationality/` and `/country do you live in/` both match the
    // joined text further down; the other patterns match neither.
    if (question.test('date of birth')) {
      await press(phone, 'Choose date of birth');
      await press(phone, 'Year 1991');
      await press(phone, 'Day 7');
      await picture(phone, 'birth');
      await press(phone, 'Confirm Date');
    }
    if (question.test('nationality, country do you live in')) {
      await chooseNigeria(phone, question, answer);
    } else if (answer) await phone.getByRole('textbox', { name: question }).fill(answer);
    // Which of the two buttons is there depends on the question. For the other legal names nothing
    // was filled in, so this press is the whole answer.
    await press(phone, /^(Continue|Skip this question)$/);
  }
}

async function showDocuments(phone: Page) {
  await press(phone, 'Review NIN evidence');
  await phone.getByPlaceholder('11-digit NIN').fill('12345678901');
  await press(phone, 'Save NIN securely');
  // Of the eleven digits just the last four may be shown again: 12345678901 becomes seven dots and
  // 8901.
  await phone.getByText('Saved for this case: •••••••8901').waitFor();
  const chooser = phone.waitForEvent('filechooser');
  await phone.getByText('NIN document evidence', { exact: true }).tap();
  // A screenshot of the phone serves as the photo of the card, so no image file is needed.
  const buffer = await phone.screenshot({ type: 'jpeg' });
  await (await chooser).setFiles({ name: 'card.jpg', mimeType: 'image/jpeg', buffer });
  await phone.getByText('Saved. Tap to replace.').waitFor();
  await picture(phone, 'documents');

  await phone.getByText('15-second live face capture').tap();
  await press(phone, 'Start live capture');
  await see(phone, 'Turn left');
  await picture(phone, 'capture');
  // `nth` counts from 0, so this is the second such text; the first belongs to the document above.
  // The capture itself takes 15 seconds, hence the longer timeout.
  await phone.getByText('Saved. Tap to replace.').nth(1).waitFor({ timeout: 40_000 });
  await press(phone, 'Review locations and corrections');
}

async function proveResidence(phone: Page, street: string) {
  await see(phone, 'Review and correct your details');
  await openRow(phone, 'RESIDENCE');
  await phone.getByLabel('STREET ADDRESS (OPTIONAL)').fill(street);
  await phone.getByLabel('CITY', { exact: true }).fill('Ikeja');
  // On the second visit the country is already filled in, and choosing it again is left out.
  if (!(await phone.getByText('Nigeria (NG)').isVisible())) {
    await chooseNigeria(phone, 'COUNTRY', 'ng');
  }
  await press(phone, 'Save residence');
  await phone.getByRole('radio', { name: 'Yes, I’m ready' }).tap();
  // The position has to be set before the collection starts. The right to read it was granted when
  // the phone was opened.
  await phone.context().setGeolocation({ latitude: 6.6018, longitude: 3.3515, accuracy: 8 });
  await press(phone, 'Start GPS collection');
  await see(phone, 'Residence evidence captured');
  await picture(phone, 'residence');
  await press(phone, 'Continue');
}

async function submit(phone: Page) {
  await press(phone, 'Review before submitting');
  await phone.getByRole('checkbox').tap();
  await picture(phone, 'review');
  await press(phone, 'Submit Human Verification');
  await see(phone, 'Your evidence is now under review.');
  await press(phone, 'Return to Profile');
  // Opening the entry again from the profile shows that the state was kept and not just displayed
  // once after sending.
  await phone.getByRole('button', { name: /^Human Verification/ }).tap();
  await see(phone, 'Your verification is under review.');
}

test('a person proves who they are, corrects one thing, and may ask for contacts then', async () => {
  const amara = await createPerson(app.address, 'Amara Nwosu');
  await createPerson(app.address, 'Chidi Eze');
  const office = (decision: string, text?: string) =>
    runDevActionAt(app.address, `verification/${decision}`, amara.id, text);
  // Done before her phone opens, so that the app meets her as unverified from the start.
  await runDevActionAt(app.address, 'people/unverify', amara.id);
  const phone = await openPhone(app, { person: amara });
  await phone.context().grantPermissions(['geolocation', 'camera']);

  await askForContact(phone, 'Chidi Eze');
  await press(phone, 'Start Verification');
  await press(phone, 'Begin Human Verification');
  for (const number of [1, 2, 3, 4]) {
    // The button has the same name on all four pages, so the number is awaited first; otherwise a
    // quick second tap could hit the page that is just leaving.
    await phone.getByText(`PRIVACY ${number} OF 4`).waitFor();
    await press(phone, 'I understand and agree');
  }
  await answerQuestions(phone);
  await see(phone, 'Does everything match your identity document?');
  await picture(phone, 'answers');
  await press(phone, 'Save and continue');
  await showDocuments(phone);
  await proveResidence(phone, '12 Allen Avenue');
  await openRow(phone, 'WORKPLACE');
  await phone.getByRole('radio', { name: 'Not employed' }).tap();
  await press(phone, 'Continue');
  await submit(phone);

  // The part before the colon names the section to correct, and she reads only what follows it.
  await office('sendBack', 'residence: Which house is it?');
  await press(phone, 'Check for correction instructions');
  await phone.getByText('Ridaviv Ozozaz requested: Which house is it?').waitFor();
  await picture(phone, 'returned');
  await press(phone, 'Correct your locations');
  await see(phone, 'Review and correct your details');
  // With the residence sent back, the identity details must not be open for changes.
  await phone.getByText('IDENTITY DETAILS').waitFor({ state: 'detached' });
  await proveResidence(phone, '14 Allen Avenue');
  await submit(phone);

  await office('reject', 'The card shows somebody else.');
  // Unlike the other two decisions, this one is awaited without a press, so it must reach the open
  // screen by itself.
  await phone.getByText('Ridaviv Ozozaz wrote: The card shows somebody else.').waitFor();
  await picture(phone, 'rejected');
  // A rejection is not the end: the same case can still be verified.
  await office('verify');
  await press(phone, 'Check for correction instructions');
  await see(phone, 'Your identity is verified.');
  await picture(phone, 'verified');
  await press(phone, 'Return to Profile');
  await phone.getByRole('tab', { name: 'Dashboard' }).tap();
  await press(phone, 'Manage Contacts');
  // The person who was chosen before is still there.
  await press(phone, 'SEND CONTACT REQUEST');
  await phone.getByText('Contact Request Sent').waitFor();
});
