/*
 * Checks what reaches a person from outside the open screen: notices of messages, texts and links
 * from other apps, and pushes about invoices and enquiries. It also checks what leaves the phone
 * when an error is reported. Ann and Bob are created once, when the app starts, and shared by all
 * tests, so their chat keeps what earlier tests wrote. Usually one phone or a plain request causes
 * something, and the other phone has to show it.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createContacts, field, openChat, openPhoneWithContacts, write } from './chats';
import {
  openPhone,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
  until,
  untilFilled,
  untilRemembered,
} from './phone';
import { sendInvoice } from './tailors';

/**
 * Both are assigned only after the server has an address and the contacts exist. Read them inside
 * a test: while the file is loading they are still undefined.
 */
let ann: SeededPerson;
let bob: SeededPerson;

const app = startApp(async (address) => {
  [ann, bob] = await createContacts(address, 'Ann Obi', 'Bob Ade');
});
const picture = picturesOf('notifications');

/**
 * Takes the last match, as waiting on a locator with several matches fails, and a text can stand
 * in more than one place.
 */
const see = (phone: Page, text: string) => phone.getByText(text, { exact: true }).last().waitFor();

const openPhoneOf = (person: SeededPerson, contact: SeededPerson) =>
  openPhoneWithContacts(app, person, [contact]);

/** Tells the page that another tab covers it, or no longer does. */
const setHidden = (phone: Page, isHidden: boolean) =>
  phone.evaluate(
    `Object.defineProperty(document, 'visibilityState', {
       configurable: true, value: ${isHidden} ? 'hidden' : 'visible',
     });
     document.dispatchEvent(new Event('visibilitychange'));`,
  );

/**
 * The sender is always Ann, so this is of use on Bob's phone only. Bob's own answer in that chat
 * is found with "You: Yes, at ten", which looks for "Ann Obi: You: Yes, at ten".
 */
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
  // Waiting here, before the page is shown again, makes sure that the message arrived while it was
  // hidden.
  await bobsPhone.getByRole('button', { name: 'Notification tray: 2' }).waitFor();
  await setHidden(bobsPhone, false);
  await press(bobsPhone, 'Notification tray: 2');
  await notice(bobsPhone, 'Bring the blue cloth').waitFor();
  await picture(bobsPhone, 'tray');
  const readMessages = annsPhone.getByRole('img', { name: 'Read', exact: true });
  // Only the one that he has answered.
  await readMessages.first().waitFor();
  // The second message has been delivered and its notice seen in the tray, but that must not count
  // as reading. A count does not wait, hence the wait for the first mark before it.
  assert.equal(await readMessages.count(), 1);
  await bobsPhone.getByRole('button', { name: 'Mark as read' }).first().tap();
  // Counted from zero, so this is the second mark.
  await readMessages.nth(1).waitFor();

  await notice(bobsPhone, 'You: Yes, at ten').waitFor({ state: 'detached' });
  await write(annsPhone, 'Which stall is it?');
  await press(bobsPhone, 'Ann Obi: Which stall is it?');
  // The notice quoted only the newest message. An older one on the screen shows that the chat
  // itself has opened.
  await see(bobsPhone, 'Bring the blue cloth');
  await write(annsPhone, 'And the red one');
  await see(bobsPhone, 'And the red one');
  await picture(bobsPhone, 'chat');
  // Looked for only after the message is in the chat, when a notice of it would have had its
  // chance.
  assert.equal(await notice(bobsPhone, 'And the red one').count(), 0);

  await press(bobsPhone, 'Back');
  await bobsPhone.getByRole('tab', { name: /^Chat/ }).tap();
  await write(annsPhone, 'At the south gate');
  await press(bobsPhone, 'Ann Obi: At the south gate');
  await bobsPhone.getByRole('button', { name: /^Ann Obi, contact info/ }).waitFor();

  await press(bobsPhone, 'Back');
  await write(annsPhone, 'See you there');
  await press(bobsPhone, 'Mute');
  await notice(bobsPhone, 'See you there').waitFor({ state: 'detached' });
  await write(annsPhone, 'One more thing');
  // Nothing can be waited for when a notice should not come, so it gets a second in which to
  // appear.
  await bobsPhone.waitForTimeout(1000);
  assert.equal(await notice(bobsPhone, 'One more thing').count(), 0);
});

/** The app reopens this screen after a restart. */
async function openSettings(phone: Page): Promise<void> {
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  // Without this wait, the next page load could come before the route is stored, and the test
  // would start from another screen.
  await untilRemembered(phone, 'orvanta:lastRoute', '/(tabs)/settings');
}

/**
 * Loads the app anew from its root. The escaping matters for a link: the "&" in
 * "?action=answer&callId=c1" becomes "%26", so callId stays part of the link and does not become a
 * parameter of the page.
 */
const opensWith = (phone: Page, query: Record<string, string>) =>
  phone.goto(`${app.address}/?${new URLSearchParams(query)}`);

test('a text from another app arrives in the chosen chat, wherever the person was', async () => {
  const phone = await openPhoneOf(bob, ann);
  await openSettings(phone);
  await opensWith(phone, { sharedText: 'Look at this cloth' });
  await phone.waitForURL('**/messages');
  await press(phone, /Ann Obi/);
  await untilFilled(field(phone), 'Look at this cloth');
  await picture(phone, 'shared');
});

test('a link answers no call, and does nothing without one', async () => {
  const phone = await openPhoneOf(bob, ann);
  await openSettings(phone);
  await opensWith(phone, { link: 'orvantastaging://incoming-call?action=answer' });
  await phone.waitForURL('**/settings');
  await phone.waitForTimeout(1000);
  // The address was right a second ago too. Looking again catches a link that leads away only
  // after the start.
  assert.match(phone.url(), /settings$/);
  await opensWith(phone, { link: 'orvantastaging://incoming-call?action=answer&callId=c1' });
  await phone.waitForURL('**/calls');
});

test('an uncaught error reaches the server once, without what it quotes', async () => {
  const phone = await openPhoneOf(ann, bob);
  // The report has to name the screen, so the error must happen on a known one.
  await phone.getByRole('tab', { name: 'Services' }).tap();
  await phone.waitForURL('**/services');
  const token = ann.token;
  // Thrown from a timer, as an error thrown directly would be handed back to the test by evaluate
  // and never be uncaught in the page.
  await phone.evaluate(
    `setTimeout(() => { throw new TypeError('Cannot send "See you there" as ${token}'); })`,
  );
  const readEvents = async (): Promise<{ title: string; details: string }[]> =>
    (await fetch(`${app.address}/dev/diagnostics`)).json();
  await until(
    async () => (await readEvents()).length > 0,
    async () => 'The server has heard of no error.',
  );
  // A second report would follow soon.
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  await phone.waitForTimeout(500);
  const events = await readEvents();
  // Comparing the whole list checks two things at once: there is one report, and its title has
  // lost both the quoted words and the token.
  assert.deepEqual(
    events.map(({ title }) => title),
    ['TypeError: Cannot send … as …'],
  );
  // Settings is open by now, so the screen must have been noted when the error happened.
  assert.match(events[0]?.details ?? '', /"screen":"\/\(tabs\)\/services"/);
  assert.doesNotMatch(events[0]?.details ?? '', new RegExp(`See you|${token}`));
});

test('one tap on a notice leads to the invoice or the enquiry that it is about', async () => {
  const entries = { 'browser.feature.kelbo': 'yes', 'browser.feature.brovikmanager': 'yes' };
  /** Its pushes have to find it. */
  async function openReachable(person: SeededPerson): Promise<Page> {
    // Kept outside and not returned by prepare, which therefore ends at once. The answer is
    // awaited only when openPhone is done.
    let registration: Promise<unknown> | undefined;
    const prepare = async (page: Page) => {
      registration = page.waitForResponse('**/push/device/fcm-token');
    };
    const phone = await openPhone(app, { person, entries, prepare });
    await registration;
    return phone;
  }
  const clientsPhone = await openReachable(bob);
  // Sent after the client's phone has registered, as the push would otherwise have no phone to go
  // to.
  await sendInvoice(app, ann, bob, {});
  await clientsPhone.getByRole('button', { name: /^New Proforma Invoice/ }).tap();
  await clientsPhone.waitForURL('**/features/brovik-manager/');
  await see(clientsPhone, 'View Payment Request');
  await picture(clientsPhone, 'invoice');

  const ownersPhone = await openReachable(ann);
  const businessId = await runDevActionAt<string>(app.address, 'kelbo/found', ann.id, 'Obi Cloth');
  // Bob's enquiry goes straight to the server with his token, so no second phone has to walk
  // through the service. It names the business just founded for Ann, whose phone must get the
  // notice.
  await fetch(`${app.address}/api/media/kelbo/v1/acting-capacity`, {
    method: 'POST',
    headers: { authorization: `Bearer ${bob.token}`, 'content-type': 'application/json' },
    body: JSON.stringify({
      ...{ capacity: 'personal', action: 'enquiry.submit', businessId, purpose: 'general' },
      ...{ requestId: crypto.randomUUID(), subject: 'Lace', message: 'Have you got red lace?' },
    }),
  });
  await ownersPhone.getByRole('button', { name: /^New Enquiry/ }).tap();
  await ownersPhone.waitForURL('**/features/kelbo/');
  await ownersPhone.getByRole('button', { name: 'Send reply' }).waitFor();
  await picture(ownersPhone, 'enquiry');
});
