import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Browser, Page } from 'playwright-core';

import type { LocalServices } from '../backend/server';
import {
  actOutside,
  createPerson,
  launchBrowser,
  openPhone,
  remember,
  type SeededPerson,
} from './phone';
import { startEmptyServices } from './services';

let services: LocalServices;
let browser: Browser;
let ann: SeededPerson;
let bob: SeededPerson;

before(async () => {
  [services, browser] = await Promise.all([startEmptyServices(), launchBrowser()]);
  ann = await createPerson(services.address, 'Ann Obi');
  bob = await createPerson(services.address, 'Bob Ade');
  await actOutside(services.address, 'people/connect', ann.id, bob.id);
});

after(async () => {
  await browser.close();
  await services.stop();
});

const picture = async (phone: Page, name: string) => {
  // Notices and sheets slide in.
  await phone.waitForTimeout(400);
  await phone.screenshot({ path: `e2e/screenshots/notifications-${name}.png` });
};

const press = (phone: Page, name: string | RegExp) =>
  phone.getByRole('button', { name, exact: true }).tap();
const see = (phone: Page, text: string) => phone.getByText(text, { exact: true }).last().waitFor();

/** A phone whose person has the other one as a contact. */
async function openPhoneOf(person: SeededPerson, contact: SeededPerson): Promise<Page> {
  const phone = await openPhone(browser, services.address, { person });
  const contacts = [{ ovUserId: contact.id, name: contact.name, phone: contact.phone }];
  const key = `orvanta:contacts:v1:${person.id}`;
  await remember(phone, services.address, { [key]: JSON.stringify(contacts) });
  await phone.goto(services.address);
  await phone.getByRole('tab', { name: 'Dashboard' }).waitFor();
  return phone;
}

async function openChat(phone: Page, name: string): Promise<void> {
  await press(phone, 'Manage Contacts');
  await press(phone, new RegExp(name));
  await press(phone, 'Message');
}

async function write(phone: Page, text: string): Promise<void> {
  await phone.getByRole('textbox', { name: 'Message' }).fill(text);
  await press(phone, 'Send message');
}

/** What a page learns when another tab covers it, or no longer does. */
const setHidden = (phone: Page, isHidden: boolean) =>
  phone.evaluate(
    `Object.defineProperty(document, 'visibilityState', {
       configurable: true, value: ${isHidden} ? 'hidden' : 'visible',
     });
     document.dispatchEvent(new Event('visibilitychange'));`,
  );

const notice = (phone: Page, words: string) =>
  phone.getByRole('button', { name: `Ann Obi: ${words}` });

test('people answer, mark, open and mute a chat from its notifications', async () => {
  const annsPhone = await openPhoneOf(ann, bob);
  const bobsPhone = await openPhoneOf(bob, ann);
  await openChat(annsPhone, 'Bob Ade');
  await write(annsPhone, 'Are you coming to the market on Saturday?');
  await notice(bobsPhone, 'Are you coming to the market on Saturday?').waitFor();
  await picture(bobsPhone, 'elsewhere');
  await press(bobsPhone, 'Reply');
  await bobsPhone.getByLabel('Reply to Ann Obi').fill('Yes, at ten');
  await picture(bobsPhone, 'reply');
  await press(bobsPhone, 'Send reply');
  await see(annsPhone, 'Yes, at ten');

  await setHidden(bobsPhone, true);
  await write(annsPhone, 'Bring the blue cloth');
  await bobsPhone.getByRole('button', { name: 'Notification tray: 2' }).waitFor();
  await setHidden(bobsPhone, false);
  await press(bobsPhone, 'Notification tray: 2');
  await notice(bobsPhone, 'Bring the blue cloth').waitFor();
  await picture(bobsPhone, 'tray');
  const readMessages = annsPhone.getByLabel('read');
  assert.equal(await readMessages.count(), 0);
  await bobsPhone.getByRole('button', { name: 'Mark as read' }).first().tap();
  await readMessages.nth(1).waitFor();

  await press(bobsPhone, 'Ann Obi: You: Yes, at ten');
  await see(bobsPhone, 'Bring the blue cloth');
  await write(annsPhone, 'And the red one');
  await see(bobsPhone, 'And the red one');
  await picture(bobsPhone, 'chat');
  assert.equal(await notice(bobsPhone, 'And the red one').count(), 0);

  await press(bobsPhone, 'Back');
  await write(annsPhone, 'See you there');
  await press(bobsPhone, 'Mute');
  await notice(bobsPhone, 'See you there').waitFor({ state: 'detached' });
  await write(annsPhone, 'One more thing');
  await bobsPhone.waitForTimeout(1000);
  assert.equal(await notice(bobsPhone, 'One more thing').count(), 0);
});

const opensWith = (phone: Page, query: Record<string, string>) =>
  phone.goto(`${services.address}/?${new URLSearchParams(query)}`);

test('a text from another app arrives in the chosen chat', async () => {
  const phone = await openPhoneOf(bob, ann);
  await opensWith(phone, { sharedText: 'Look at this cloth' });
  await phone.waitForURL('**/messages?share=*');
  await press(phone, /Ann Obi/);
  const field = phone.getByRole('textbox', { name: 'Message' });
  await field.waitFor();
  await picture(phone, 'shared');
  assert.equal(await field.inputValue(), 'Look at this cloth');
});

test('a link answers no call, and does nothing without one', async () => {
  const phone = await openPhoneOf(bob, ann);
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  await phone.waitForURL('**/settings');
  await phone.waitForTimeout(300);
  await opensWith(phone, { link: 'orvantastaging://incoming-call?action=answer' });
  await phone.waitForURL('**/settings');
  await phone.waitForTimeout(1000);
  assert.match(phone.url(), /settings$/);
  await opensWith(phone, { link: 'orvantastaging://incoming-call?action=answer&callId=c1' });
  await phone.waitForURL('**/calls');
});

test('an uncaught error reaches the services once, without what it quotes', async () => {
  const phone = await openPhoneOf(ann, bob);
  await phone.getByRole('tab', { name: 'Services' }).tap();
  await phone.waitForURL('**/services');
  const token = ann.token;
  await phone.evaluate(
    `setTimeout(() => { throw new TypeError('Cannot send "See you there" as ${token}'); })`,
  );
  const readEvents = async () => (await fetch(`${services.address}/dev/diagnostics`)).json();
  let events: { title: string; details: string }[] = [];
  for (let looks = 0; looks < 50 && !events.length; looks++) {
    await phone.waitForTimeout(100);
    events = await readEvents();
  }
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  await phone.waitForTimeout(500);
  events = await readEvents();
  assert.deepEqual(
    events.map(({ title }) => title),
    ['TypeError: Cannot send … as …'],
  );
  assert.match(events[0]?.details ?? '', /"screen":"\/\(tabs\)\/services"/);
  assert.doesNotMatch(events[0]?.details ?? '', new RegExp(`See you|${token}`));
});
