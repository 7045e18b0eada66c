/*
 * Lets several people find, accept, block and leave each other, each on a phone of their own, and
 * checks what the other side sees. News between phones can take a while, so the first test moves
 * the pages' clocks forward instead of waiting in real time. That works only for phones opened
 * through the helper that installs a clock and adds them to a shared list. The other tests look at
 * which section the Chat tab keeps, how many rows long lists draw, and where notices lead.
 */
import assert from 'node:assert/strict';
import { randomUUID } from 'node:crypto';
import { test } from 'node:test';
import type { Locator, Page } from 'playwright-core';

import { startApp } from './app';
import { field, openPhoneWithContacts, write } from './chats';
import { createPerson, openPhone, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('people');

/**
 * Filled by openPhoneOf and never emptied. A phone opened in another way is not in it, so its
 * clock is not moved.
 */
const phones: Page[] = [];

/** Phones ask for news at intervals: moves the clocks of all phones until it appears. */
async function appears(wanted: Locator) {
  // Looks six times for 1.5 seconds and moves the clocks by 15 seconds after each miss. The pages
  // thus live through 90 seconds while the test waits for about nine.
  for (let looks = 0; looks < 6; looks++) {
    // A miss becomes false instead of an error, so that the loop can go on.
    const isThere = await wanted.waitFor({ timeout: 1500 }).then(
      () => true,
      () => false,
    );
    if (isThere) return;
    // All clocks move, not just the one of the phone looked at, as the news may depend on what
    // another phone does first.
    await Promise.all(phones.map((phone) => phone.clock.fastForward(15_000)));
  }
  // The last look has the usual time limit and is the one that fails the test.
  await wanted.waitFor();
}

async function openPhoneOf(name: string) {
  const person = await createPerson(app.address, name);
  const phone = await openPhone(app, { person });
  phones.push(phone);
  // The page has already started with real timers. Only after the reload do the app's timers
  // belong to the installed clock.
  await phone.clock.install();
  await phone.reload();
  await press(phone, 'Manage Contacts');
  return phone;
}

/**
 * The name goes into a pattern as it is, so it must not contain characters with a meaning there.
 * It needs to match only the beginning of the tab's name.
 */
const openTab = (phone: Page, name: string) =>
  phone
    .getByRole('tab', { name: new RegExp(`^${name}`) })
    .last()
    .tap();

const rowOf = (phone: Page, name: string) => phone.getByRole('button', { name });

async function answerAlert(phone: Page, title: string, answer = 'OK') {
  const alert = phone.getByRole('alert').filter({ hasText: title });
  await alert.getByRole('button', { name: answer, exact: true }).tap();
  // Some actions show two alerts in a row. The first has to be gone before the next is answered.
  await alert.waitFor({ state: 'detached' });
}

async function ask(phone: Page, name: string, note = '') {
  await press(phone, 'ADD CONTACT');
  // Five letters are enough to search with: "Amara Nwosu" is looked up as "Amara". The row is then
  // chosen by the full name.
  await phone.getByPlaceholder('Type a name, username or phone...').fill(name.slice(0, 5));
  await rowOf(phone, name).tap();
  await phone.getByLabel('PERSONAL NOTE (optional)').fill(note);
  await press(phone, 'SEND CONTACT REQUEST');
  await answerAlert(phone, 'Contact Request Sent');
}

async function accept(phone: Page) {
  await openTab(phone, 'Incoming');
  await appears(phone.getByText('ACCEPT'));
  await press(phone, 'ACCEPT');
}

/**
 * Needs the list of contacts on the screen, with this person as the only one in it, since it ends
 * by waiting for an empty list. The action is both the button's text and the title of the alert
 * that asks for confirmation.
 */
async function part(phone: Page, name: string, action: string, answer: string, result: string) {
  await rowOf(phone, name).tap();
  await press(phone, action);
  await answerAlert(phone, action, answer);
  await answerAlert(phone, result);
  await phone.getByText('No contacts yet').waitFor();
}

test('two people connect, see each other, block, part and come back', async () => {
  const amara = await openPhoneOf('Amara Nwosu');
  const chidi = await openPhoneOf('Chidi Eze');
  // Locators look for their row anew at each use, so they can be made before the two are contacts.
  const chidiAtAmara = rowOf(amara, 'Chidi Eze');
  const amaraAtChidi = rowOf(chidi, 'Amara Nwosu');

  await ask(chidi, 'Amara Nwosu', 'Good day Amara, Halima gave me your name.');
  await chidi.getByText('PENDING', { exact: true }).waitFor();
  await picture(chidi, 'pending');
  await openTab(amara, 'Incoming');
  await appears(amara.getByText('Good day Amara'));
  await picture(amara, 'request');
  await accept(amara);
  await openTab(chidi, 'Contacts');
  await appears(chidiAtAmara.getByLabel('online'));
  await appears(amaraAtChidi.getByLabel('online'));

  await chidiAtAmara.tap();
  await picture(amara, 'contact');
  await press(amara, '8H');
  await answerAlert(amara, 'Temporarily Blocked');
  // Blocking shows on the other phone as being offline. The clocks move by 90 seconds at most
  // here, far less than the eight hours after which the block would end by itself.
  await appears(amaraAtChidi.getByLabel('offline'));
  await press(amara, 'Unblock Now');
  await answerAlert(amara, 'Unblocked');
  await press(amara, 'Back');
  await appears(amaraAtChidi.getByLabel('online'));

  await part(amara, 'Chidi Eze', 'Disconnect Contact', 'Disconnect', 'Disconnected');
  // The two sides differ: the contact is gone from the list of the one who disconnected, but
  // stays, marked, in the other's.
  await appears(amaraAtChidi.getByText('Disconnected'));
  await picture(chidi, 'disconnected');

  await chidi.getByRole('tab', { name: 'Dashboard' }).tap();
  await ask(amara, 'Chidi Eze');
  // No clock is moved for this one: the count has to reach the dashboard by itself.
  await chidi.getByLabel('Contact requests: 1').waitFor();
  await press(chidi, 'Manage Contacts');
  await accept(chidi);
  await appears(amaraAtChidi.getByLabel('online'));
  await openTab(amara, 'Contacts');
  await appears(chidiAtAmara);

  const terminated = 'Relationship Terminated';
  await part(chidi, 'Amara Nwosu', 'Terminate Relationship', 'Terminate', terminated);
  await appears(chidiAtAmara.getByText('Terminated'));
});

test('the Chat tab shows the section that a person was sent to, and keeps the others', async () => {
  const phone = await openPhoneOf('Halima Sani');
  const isOpen = (name: string) => phone.getByRole('tab', { name, selected: true }).waitFor();
  const search = phone.getByPlaceholder('Search contacts...');

  // Left in the field on purpose. The search has to survive the visits to Messages and the
  // Dashboard, which shows further down when no contact matches “Chi”.
  await search.fill('Chi');
  await openTab(phone, 'Messages');
  await phone.getByRole('tab', { name: 'Dashboard' }).tap();
  await press(phone, 'Open Chats');
  await isOpen('Messages');

  await press(phone, 'More Chat options');
  await phone.getByRole('menuitem', { name: 'Add contact' }).tap();
  await phone.getByPlaceholder('Type a name, username or phone...').fill('nobody at all');
  await phone.getByText('No users found for "nobody at all"').waitFor();
  // The browser's back button only closes the page.
  await phone.goBack();
  await phone.getByText('No contacts match “Chi”').waitFor();
  await press(phone, 'Search Chat');
  await phone.locator('input[placeholder="Search contacts..."]:focus').waitFor();

  // As after a call that began in a chat.
  await phone.evaluate(() => {
    // pushState changes the address without telling the page, so the event has to follow. A real
    // page load would lose the state that this test is about.
    history.pushState(null, '', '/comms?contactUid=somebody');
    dispatchEvent(new PopStateEvent('popstate'));
  });
  await isOpen('Messages');
});

test('long lists draw only the rows that fit, also while they are hidden', async () => {
  // Starting the last digits at 100 keeps the numbers equally long and different: they end in 100
  // for the first contact and in 299 for the last.
  const contacts = Array.from({ length: 200 }, (_, index) => ({
    id: randomUUID(),
    name: `Contact ${index}`,
    phone: `+2348035510${100 + index}`,
  }));
  const ireti = await createPerson(app.address, 'Ireti Coker');
  const phone = await openPhoneWithContacts(app, ireti, contacts);
  await press(phone, 'Manage Contacts');
  // Matches the first contact only, as no other number begins with a zero. Both lists are visited,
  // so that both can be lying hidden beneath the chat.
  await press(phone, /Contact 0/);
  await press(phone, 'Back');
  await openTab(phone, 'Messages');
  await press(phone, /Contact 0/);
  // Counting includes hidden rows. Two lists drawn in full would give about 400.
  assert.ok((await phone.getByText(/^Contact \d+$/).count()) < 100);
});

test('two new contacts find each other from their notices, whatever page is open', async () => {
  const tunde = await createPerson(app.address, 'Tunde Okafor');
  // Done before the phone opens, so that the first request is turned down and leads to the
  // verification.
  await runDevActionAt(app.address, 'people/unverify', tunde.id);
  const tundes = await openPhone(app, { person: tunde });
  const zainab = await createPerson(app.address, 'Zainab Bello');
  const zainabs = await openPhone(app, { person: zainab });

  await press(tundes, 'Open Chats');
  await press(tundes, 'New message');
  await picture(tundes, 'nobody-to-write-to');
  await press(tundes, 'Add contact');
  // Surname first and in small letters: the search must not depend on order or case.
  await tundes.getByPlaceholder('Type a name, username or phone...').fill('bello zainab');
  await rowOf(tundes, 'Zainab Bello').tap();
  const note = tundes.getByLabel('PERSONAL NOTE (optional)');
  await note.fill('From the market');
  await press(tundes, 'SEND CONTACT REQUEST');
  await answerAlert(tundes, 'Human Verification Required', 'Start Verification');
  await tundes.waitForURL('**/human-verification');
  // The field really goes away, so the text found after the way back must have been kept
  // elsewhere.
  await note.waitFor({ state: 'detached' });
  await tundes.goBack();
  assert.equal(await note.inputValue(), 'From the market');
  await runDevActionAt(app.address, 'people/verify', tunde.id);
  await press(tundes, 'SEND CONTACT REQUEST');
  await answerAlert(tundes, 'Contact Request Sent');

  await press(zainabs, /^Contact request: Tunde Okafor/);
  await zainabs.getByText('From the market').waitFor();
  await press(zainabs, 'ACCEPT');
  await rowOf(zainabs, 'Tunde Okafor').tap();
  await press(zainabs, 'Message');
  await field(zainabs).waitFor();

  await press(tundes, /^Contact request accepted: /);
  await rowOf(tundes, 'Zainab Bello').tap();
  // The message is sent only now, so that its notice arrives while a contact's page is open, not a
  // list.
  await tundes.getByText('Delete Contact').waitFor();
  await write(zainabs, 'Good evening');
  // A phone shows its notices above every page, this browser below them.
  await tundes.getByRole('button', { name: 'Zainab Bello: Good evening' }).dispatchEvent('click');
  await field(tundes).waitFor();
  await picture(tundes, 'chat-from-notice');
  await zainabs.getByLabel('Read', { exact: true }).waitFor();
});
