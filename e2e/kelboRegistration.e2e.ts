/*
 * Follows business applications from the first form to a decision, and checks what is kept on the
 * way: a draft taken up on a second phone, answers across a refresh, a short form across a reload.
 * Applicants work through the screens, while dev actions play the office that sends back, approves
 * and publishes rules. openBusinesses brings a phone to the list of businesses; choose, fill and
 * addDocument then answer the fields. The tests share one app, so what one of them founds or
 * publishes can still be there for the next.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import {
  type App,
  createPerson,
  openPhone,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
  see,
} from './phone';

const app = startApp();
const picture = picturesOf('kelbo-registration');

async function openBusinesses(at: App, person: SeededPerson, width?: number): Promise<Page> {
  const phone = await openPhone(at, { person, width });
  await phone.goto(`${at.address}/features/kelbo/`);
  await press(phone, /^B&N/);
  await phone.getByRole('tab', { name: 'More' }).tap();
  // Exact, because getByText otherwise takes any text that contains the word, in upper or lower
  // case.
  await phone.getByText('Settings', { exact: true }).tap();
  await phone.getByText('Business Profile', { exact: true }).tap();
  return phone;
}

/**
 * Opens the field by its label, narrows the options by typing, and taps the one whose name matches
 * in full. Without the exact match, 'Director' would also fit an option such as 'Managing
 * director'.
 */
async function choose(phone: Page, label: string, option: string): Promise<void> {
  await press(phone, label);
  await phone.getByLabel('Search options').fill(option);
  await phone.getByRole('radio', { name: option, exact: true }).tap();
}

async function fill(phone: Page, answers: Record<string, string>): Promise<void> {
  // Fields are filled one after another in the order they are written. The label must match in
  // full, so the star of a required field belongs to the key: 'Insurer *', not 'Insurer'.
  for (const [label, answer] of Object.entries(answers)) {
    await phone.getByLabel(label, { exact: true }).fill(answer);
  }
}

/**
 * Waits for the note that the draft is saved; needed before a phone is closed whose draft is to be
 * taken up elsewhere.
 */
const untilSaved = (phone: Page) => see(phone, 'Saved securely');

async function addDocument(phone: Page, kind: string): Promise<void> {
  // The wait starts before the press and is awaited after it, since a chooser that opens before
  // anybody listens would be missed.
  const chooser = phone.waitForEvent('filechooser');
  await press(phone, `Choose document: ${kind}`);
  // Long enough for the way that long requests take.
  const buffer = Buffer.from('%PDF-1.4 a certificate'.padEnd(60_000));
  await (await chooser).setFiles({ name: `${kind}.pdf`, mimeType: 'application/pdf', buffer });
  // The file is named after its kind, so 'Proof of address' is done once 'Proof of address.pdf'
  // shows. Waiting for it keeps one document from running into the next.
  await see(phone, `${kind}.pdf`);
}

test('a business is registered on two phones, sent back, corrected, approved and found', async () => {
  const adaeze = await createPerson(app.address, 'Adaeze Nwosu');
  const first = await openBusinesses(app, adaeze);
  await picture(first, 'list');
  await press(first, 'New business application');
  await press(first, 'Start business registration');
  await see(first, 'SECTION 1 OF 8');
  // Misspelt on purpose: the office sends the application back for it, and the correction below is
  // what makes the second version.
  await fill(first, { 'Legal business name *': 'Nwosu Stiches Ltd' });
  await choose(first, 'Legal entity type *', 'Private limited company');
  await choose(first, 'Country of registration *', 'Nigeria');
  await fill(first, {
    'Registration authority *': 'Corporate Affairs Commission',
    'Registration number *': 'RC 3482107',
    'Incorporation date *': '2021-05-04',
  });
  await picture(first, 'identity');
  await press(first, 'Save & continue');
  await choose(first, 'Industry *', 'Fashion & personal care');
  await choose(first, 'Primary business category *', 'Tailoring');
  await first.getByRole('checkbox', { name: 'Fashion design' }).tap();
  await picture(first, 'classification');
  // Without this wait the phone could close before the last answers were saved, and the second
  // phone would find an older draft.
  await untilSaved(first);
  await first.context().close();

  const second = await openBusinesses(app, adaeze, 360);
  await press(second, 'New business application');
  await see(second, 'Nwosu Stiches Ltd');
  await picture(second, 'start');
  await second.getByText('Continue registration ›').tap();
  // No step leads to the classification here, so continuing has to open the section where the
  // first phone stopped. The tick, set just before that phone closed, shows that its last answer
  // was saved too.
  assert(await second.getByRole('checkbox', { name: 'Fashion design' }).isChecked());
  await press(second, 'Save & continue');
  await fill(second, {
    'Official business email *': 'hello@nwosu.example',
    'Official telephone *': '+234 803 000 0000',
    'Registered / principal office address *': '12 Adeniran Ogunsanya Street',
    'City / town *': 'Surulere',
    'State / province *': 'Lagos',
  });
  await press(second, 'Save & continue');
  await choose(second, 'Your relationship to the business *', 'Director');
  await choose(second, 'Basis of authority *', 'Board resolution');
  await fill(second, { 'Explain your authority *': 'I founded the company.' });
  // Goes to the section by its own button instead of going on in order.
  await press(second, 'Open Evidence room');
  await addDocument(second, 'Company registration documents');
  await addDocument(second, 'Authority to act');
  await addDocument(second, 'Proof of address');
  await picture(second, 'evidence');
  await press(second, 'Save & continue');
  await second.getByRole('switch', { name: 'I confirm this declaration' }).tap();
  await press(second, 'Save & continue');
  // Rests on everything before it: the starred answers from both phones, the three documents and
  // the declaration.
  await see(second, 'Draft meets the provisional checklist.');
  await picture(second, 'review');
  await press(second, 'Submit for Ridaviv Ozozaz review');
  await see(second, 'Under Ridaviv Ozozaz review');

  // Looked up once, while the record still has the misspelt title. The same id serves for the
  // approval later, when the name has been corrected and this title would no longer fit.
  const businessId = await idOf('Nwosu Stiches Ltd');
  const reason = 'The name is misspelt.';
  await runDevActionAt(app.address, 'kelbo-office/sendBack', businessId, reason);
  await press(second, 'Close');
  await picture(second, 'sent-back-record');
  await second.getByRole('tab', { name: 'Home' }).tap();
  // The one record is the application that was just sent back; this person has no other.
  await see(second, '1 record(s) require your attention');
  await second.getByRole('tab', { name: 'More' }).tap();
  await second.getByText('Alerts', { exact: true }).tap();
  await see(second, reason);
  await picture(second, 'sent-back');
  await press(second, 'Correct the registration');
  await see(second, 'Corrections requested');
  await press(second, 'Open Business identity');
  // Only the wrong answer is replaced. The way then leads straight to the review, so all other
  // answers and documents have to be still in place.
  await fill(second, { 'Legal business name *': 'Nwosu Stitches Ltd' });
  await press(second, 'Open Review application');
  await press(second, 'Submit for Ridaviv Ozozaz review');
  // The first submission was version 1; sending the corrected one raises it to 2.
  await see(second, 'Application version 2');

  // Comes after the second version is on screen, so that the approval falls on the corrected
  // application and not on the one sent back.
  await runDevActionAt(app.address, 'kelbo-office/approve', businessId);
  await press(second, 'Close');
  await second.getByRole('tab', { name: 'Passport' }).tap();
  await see(second, /^Issued/);
  await picture(second, 'passport');
  await second.getByRole('tab', { name: 'Discover' }).tap();
  // The corrected spelling is looked for, so a directory that still showed the first version would
  // fail here.
  await see(second, 'Nwosu Stitches Ltd');
});

/**
 * Finds the key of a record by its exact title in the list of the dev pages. These lie at the root
 * of the server, so only the origin of the app's address is used and a path in it is dropped. When
 * no title matches, the result is an empty string and not an error.
 */
async function idOf(business: string): Promise<string> {
  const response = await fetch(`${new URL(app.address).origin}/dev/kelbo-office`);
  const rows = (await response.json()) as { key: string; title: string }[];
  return rows.find(({ title }) => title === business)?.key ?? '';
}

test('nobody is kept in a registration that can’t be saved', async () => {
  const person = await createPerson(app.address, 'Musa Bello');
  const phone = await openBusinesses(app, person);
  await press(phone, 'New business application');
  await press(phone, 'Start business registration');
  await see(phone, 'SECTION 1 OF 8');
  // Goes offline only once the form is open, so the page itself is loaded and just the saving
  // fails.
  await phone.context().setOffline(true);
  await fill(phone, { 'Legal business name *': 'Bello Foods' });
  // The tap doesn't leave the form while its answer is unsaved; the page offers to try again or to
  // leave.
  await phone.getByRole('tab', { name: 'Home' }).tap();
  await see(phone, 'Not saved — retry');
  await picture(phone, 'offline');
  await press(phone, 'Leave without saving');
  await see(phone, 'Your latest changes to this registration will be lost.');
  // The same label a second time: the first press only brings up the warning, this one confirms
  // it.
  await press(phone, 'Leave without saving');
  await see(phone, 'Manage your businesses and track applications.');
});

test('a new rule is answered from the alerts, and what was typed outlives a refresh', async () => {
  const person = await createPerson(app.address, 'Halima Sani');
  // The business exists before the rule is published, so the rule reaches it as an update to
  // answer.
  await runDevActionAt(app.address, 'kelbo/found', person.id, 'Sani Bakery');
  // Questions are parted by semicolons, each a name and a kind, and the choices of a select by
  // bars. The four kinds are answered below by fill, a switch, choose and addDocument in turn.
  const asked =
    'Insurer = text; Staff are trained = boolean; Oven = select Gas|Wood; Plan = evidence';
  await runDevActionAt(app.address, 'kelbo-policies/publish', 'new', `Fire safety: ${asked}`);
  const phone = await openPhone(app, { person, width: 360 });
  await phone.goto(`${app.address}/features/kelbo/`);
  await press(phone, /^B&N/);
  await phone.getByRole('tab', { name: 'More' }).tap();
  await phone.getByText('Alerts', { exact: true }).tap();
  await press(phone, 'Complete registration update');
  // The first tap on More shows its destinations, the second has to bring back the form, as the
  // next line fills a field of it.
  await phone.getByRole('tab', { name: 'More' }).tap();
  await see(phone, 'More destinations');
  await phone.getByRole('tab', { name: 'More' }).tap();
  await fill(phone, { 'Insurer *': 'Leadway' });
  await press(phone, 'Open Classification');
  await press(phone, 'Refresh registration status');
  await phone.getByRole('switch', { name: /Staff are trained/ }).tap();
  await choose(phone, 'Oven *', 'Gas');
  await press(phone, 'Submit policy update');
  // Only the plan is named as missing. The insurer was typed before the refresh and not again, so
  // it has outlived it.
  await see(phone, 'This is still missing: Plan.');
  await picture(phone, 'policy');
  await addDocument(phone, 'Plan');
  await press(phone, 'Submit policy update');
  await see(phone, /has been sent to Ridaviv Ozozaz/);
  // The section opened before the refresh is still the one shown after the update has been sent.
  await see(phone, 'ORIGINAL REGISTRATION · SECTION 2 OF 8');
  await picture(phone, 'policy-sent');
});

test('the short form and the professional profile say what they need first', async () => {
  const person = await createPerson(app.address, 'Tunde Cole');
  await runDevActionAt(app.address, 'verification/vouch', person.id);
  const phone = await openPhone(app, { person });
  await phone.goto(`${app.address}/kelbo-create-business`);
  await fill(phone, { 'Legal business name': 'Cole Prints', Category: 'Printing' });
  // One answer is left out on purpose, so the form has to say so and stay; the same press goes on
  // once it is given.
  await press(phone, 'Continue');
  await see(phone, 'Complete the business information before continuing.');
  await fill(phone, { 'What does the business do?': 'Posters.' });
  await press(phone, 'Continue');
  await see(phone, 'HV: Verified Standard');
  await phone.context().setOffline(true);
  // Shows without a press, as soon as the phone is offline.
  await see(phone, 'Your business application is kept on this phone.');
  await picture(phone, 'short-form-offline');
  await phone.context().setOffline(false);
  // Loading the address anew has to lead back to the step reached before, not to the empty first
  // form.
  await phone.goto(`${app.address}/kelbo-create-business`);
  await see(phone, 'HV: Verified Standard');
  await picture(phone, 'short-form');
  await press(phone, 'Continue');
  await press(phone, 'Continue');
  await press(phone, 'Submit for review');
  await see(phone, 'Application submitted');
  await phone.goto(`${app.address}/features/kelbo/`);
  await press(phone, /^C&R/);
  await phone.getByRole('tab', { name: 'More' }).tap();
  await phone.getByText('Settings', { exact: true }).tap();
  await see(phone, 'Complete and approve your Mirel biography to register for C&R.');
  await picture(phone, 'professional');
});
