/*
 * Takes accounts through the changes that Settings offers: a new number, a portrait, signing out,
 * deletion, a reset and a post on the staff. Where a telephone call, the office or an invitation
 * is needed, a dev action on the server plays that part between two steps on the phone. Several
 * tests go through the refusal or the lost connection first, and then check that the same screen
 * can still finish. The tests create their own people on one shared server.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { hears, isSilent, watchDevices } from './callDevices';
import { openPhoneWithContacts } from './chats';
import {
  createPerson,
  openPhone,
  openSection,
  picturesOf,
  press,
  runDevActionAt,
  untilRemembered,
} from './phone';

const app = startApp();
const picture = picturesOf('settings');
/**
 * The caller states the type of the result, as in act<string> for an issued key. Nothing checks it
 * at run time.
 */
const act = <Result>(action: string, key: string, text?: string) =>
  runDevActionAt<Result>(app.address, action, key, text);
const see = (phone: Page, text: string | RegExp) => phone.getByText(text).last().waitFor();

/** The newest row of a panel of the development page. */
async function newestOf(panel: string): Promise<string> {
  const response = await fetch(`${app.address}/dev/${panel}`);
  // Relies on the panel listing its newest row first. With no rows the key is an empty string.
  const [newest] = (await response.json()) as { key: string }[];
  return newest?.key ?? '';
}

test('an account moves to another number, but only with its key', async () => {
  const ada = await createPerson(app.address, 'Ada Obi');
  const key = await act<string>('keys/issue', ada.id);
  const phone = await openPhone(app, { person: ada });
  const said: string[] = [];
  // Listens before the key is typed, so that the check at the end covers each step that handles
  // it.
  phone.on('console', (message) => said.push(message.text()));
  await openSection(phone, 'Profile');
  await press(phone, 'Change phone number');
  const number = phone.getByLabel('NEW PHONE NUMBER');
  await number.fill('08035550177');
  // The number without its country code has to be refused before any call is asked for.
  await press(phone, 'Verify new number');
  await see(phone, /^Enter the new phone number in international format/);
  await number.fill('+2348035550177');
  await press(phone, 'Verify new number');
  // Pressed too early on purpose: saying that one has called must not be enough. After the dev
  // action has made the call, the same button leads on.
  await press(phone, 'I have called — check verification');
  await see(phone, 'Orvanta Gateway has not confirmed the call yet.');
  await picture(phone, 'number-call');
  await act('telephone/call', '+2348035550177');
  await press(phone, 'I have called — check verification');
  await press(phone, 'Verify OTP');

  const keyField = phone.getByLabel('MASTER ACCESS KEY');
  // A wrong key comes first and must leave the field usable. The next fill replaces these digits
  // with the issued key.
  await keyField.fill('1111222233334444');
  await press(phone, 'Authorize number change');
  await see(phone, 'This MAK is not correct. Check it and try again.');
  await picture(phone, 'number-key');
  await keyField.fill(key);
  await press(phone, 'Authorize number change');
  await see(phone, 'Phone number changed ✓');
  await see(phone, '+234 803 555 0177');
  // The screen shows the number in groups, but the phone stores it without spaces.
  await untilRemembered(phone, 'orvanta-store', '+2348035550177');
  assert.ok(!said.join('\n').includes(key), 'The key was logged.');
});

test('a portrait shows once the office has approved it, until it is removed', async () => {
  const bola = await createPerson(app.address, 'Bola Ade');
  const phone = await openPhone(app, { person: bola });
  await openSection(phone, 'Profile');
  await press(phone, /^Submit professional profile portrait/);
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, 'Choose photograph');
  // A screenshot of the page serves as the photograph, so the test needs no picture file.
  const buffer = await phone.screenshot({ type: 'jpeg' });
  await (await choosing).setFiles({ name: 'me.jpg', mimeType: 'image/jpeg', buffer });
  await see(phone, 'Portrait review: PENDING');
  const portrait = phone.locator('img[src*="/avatars/"]').filter({ visible: true });
  // A count does not wait, so it comes after the review's state has shown. Only visible pictures
  // matter.
  assert.equal(await portrait.count(), 0);
  await picture(phone, 'portrait');

  // The newest portrait is the one just sent, as the tests of this file run one after another.
  await act('portraits/approve', await newestOf('portraits'));
  await phone.getByRole('tab', { name: 'Chat' }).tap();
  // Settings is left and opened again before the approval is looked for.
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  await see(phone, 'Portrait review: APPROVED');
  await portrait.first().waitFor();

  await press(phone, /^Submit professional profile portrait/);
  await press(phone, 'Remove photograph');
  await see(phone, 'Photograph removed ✓');
  // The locator looks anew each time, so the first match is gone only when no visible portrait is
  // left.
  await portrait.first().waitFor({ state: 'detached' });
});

test('who signs out during a call is out of it, and heard no more', async () => {
  const [chidi, dayo] = [
    await createPerson(app.address, 'Chidi Eze'),
    await createPerson(app.address, 'Dayo Bello'),
  ];
  await act('people/connect', chidi.id, dayo.id);
  const phones = await Promise.all([
    openPhoneWithContacts(app, chidi, [dayo]),
    openPhoneWithContacts(app, dayo, [chidi]),
  ]);
  for (const phone of phones) {
    await watchDevices(phone);
    await phone.reload();
  }
  const [caller, called] = phones;
  // Opened before the call, so that the button for signing out is already there beneath it.
  await openSection(called, 'Profile');
  await press(caller, 'Manage Contacts');
  await press(caller, /Dayo Bello \+/);
  await press(caller, 'Audio');
  await press(called, 'Answer');
  // Both must hear each other first. Otherwise the silence at the end would prove nothing.
  await Promise.all([hears(caller), hears(called)]);

  // It shows only for a moment.
  const isOver = see(caller, 'Call Ended');
  // Settings lies beneath the call.
  await called.getByText('SIGN OUT').dispatchEvent('click');
  // The event goes straight to the element. A tap would land on the call that covers it.
  await called.getByText('Sign Out', { exact: true }).last().dispatchEvent('click');
  await isOver;
  await see(called, 'Get Started →');
  await Promise.all([isSilent(caller), isSilent(called)]);
});

test('a deletion changes nothing on the phone if it is refused, and ends well if its answer gets lost', async () => {
  const emeka = await createPerson(app.address, 'Emeka Udo');
  const phone = await openPhone(app, { person: emeka });
  await openSection(phone, 'Profile');
  // The refusal is in the body alone: the answer is sent with the usual status 200, and the
  // request never gets to the server.
  const refusal = { ok: false, error: 'An order is still open.' };
  await phone.route('**/push/account/delete', (route) => route.fulfill({ json: refusal }));
  await press(phone, 'Delete My Account');
  await picture(phone, 'delete');
  await press(phone, 'Delete');
  await see(phone, 'Failed to delete account: An order is still open.');
  // The reload shows that the account is still stored on the phone and not just left on the
  // screen.
  await phone.reload();
  await openSection(phone, 'Profile');
  await see(phone, 'Emeka Udo');

  await phone.unroute('**/push/account/delete');
  await phone.route('**/push/account/delete', async (route) => {
    // The server gets the request and deletes the account, and only then is the connection
    // dropped. To the phone it looks like a failure of the network.
    await route.fetch();
    await route.abort();
  });
  await press(phone, 'Delete My Account');
  await press(phone, 'Delete');
  await see(phone, /^Failed to delete account: No internet/);
  // The server has done it. Whoever tries again finds out.
  await press(phone, 'Delete My Account');
  // "Delete" was not pressed again: asking for the deletion is enough to find out that the account
  // is gone.
  await see(phone, 'Get Started →');

  // The plain case, with nothing between the phone and the server.
  const other = await openPhone(app, { person: await createPerson(app.address, 'Ife Bello') });
  await openSection(other, 'Profile');
  await press(other, 'Delete My Account');
  await press(other, 'Delete');
  await see(other, 'Get Started →');
});

test('a reset works offline, and the server learns of it later', async () => {
  const femi = await createPerson(app.address, 'Femi Ojo');
  const phone = await openPhone(app, { person: femi, width: 360 });
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  await phone.getByRole('radio', { name: 'Plum' }).tap();
  // The choice has to be stored first, or its absence after the reset would say nothing.
  await untilRemembered(phone, '@orvanta/settings-screen-colour', 'plum');
  await openSection(phone, 'Notification');
  await picture(phone, 'notification-360');
  await phone.context().setOffline(true);
  await press(phone, /^Reset Orvanta on This Device/);
  await press(phone, 'Reset Device');
  await see(phone, 'Get Started →');
  await untilRemembered(phone, '@orvanta/settings-screen-colour', 'undefined');

  // Begins to listen while the phone is still offline, so that the answer cannot come unnoticed.
  // Only a successful one counts, so a failed attempt does not end the wait.
  const isTold = phone.waitForResponse(
    (response) => response.url().endsWith('/auth/logout') && response.ok(),
  );
  await phone.context().setOffline(false);
  await isTold;
});

test('somebody accepts a post on the staff, and gets its code', async () => {
  const gbenga = await createPerson(app.address, 'Gbenga Alli');
  // Invited before the phone opens, so that the post is already waiting there.
  await act('office/invite', gbenga.id, 'support_admin');
  const phone = await openPhone(app, { person: gbenga });
  await openSection(phone, 'Profile');
  await press(phone, /^In-App/);
  await press(phone, /^Staff posting/);
  await picture(phone, 'posting');
  await press(phone, 'Accept');
  await see(phone, 'You have accepted this post.');
  await phone.goto(`${app.address}/tban`);
  // The whole text must be the code: two groups of three digits, such as 123 456.
  await see(phone, /^\d{3} \d{3}$/);
  await picture(phone, 'staff-code');
});
