/*
 * Checks the list of conversations together with the marks for unread and read messages. One
 * person writes while the other moves between the list, the Dashboard and the chat, and the
 * writer's "Read" labels tell what counted as seen. The order matters, since the expected number
 * of labels builds up from one step to the next.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { startApp } from './app';
import { openPhoneWithContacts, write } from './chats';
import { createPerson, picturesOf, press, runDevActionAt, type SeededPerson } from './phone';

const app = startApp();
const picture = picturesOf('conversations');

/** Enough to push people without messages off the screen. */
const others = Array.from({ length: 20 }, (_, index) => ({
  id: `f0000000-0000-4000-8000-${String(index).padStart(12, '0')}`,
  name: `Aunt ${index}`,
  phone: '',
}));

/** Opens the person's list of conversations. */
async function openPhoneOf(person: SeededPerson, contact: SeededPerson, width?: number) {
  // The one real contact comes after the twenty others, so a list in the order of contacts would
  // leave them out of sight until a message moves them up.
  const phone = await openPhoneWithContacts(app, person, [...others, contact], { width });
  await phone.goto(`${app.address}/comms`);
  return phone;
}

test('the list tells what was written, and only a chat that is seen counts as read', async () => {
  const amara = await createPerson(app.address, 'Amara Nwosu');
  const halima = await createPerson(app.address, 'Halima Sani');
  await runDevActionAt(app.address, 'people/connect', amara.id, halima.id);
  const amaras = await openPhoneOf(amara, halima);
  const halimas = await openPhoneOf(halima, amara, 360);

  // A locator looks anew at each use, so this one serves for the first label as well as for later
  // counts.
  const read = halimas.getByLabel('Read', { exact: true });
  await halimas.getByRole('textbox', { name: 'Search messages...' }).fill('amara');
  await press(halimas, /Amara Nwosu/);
  await write(halimas, 'The aso-oke is ready');
  // The label holds the sender, the text and the number of unread messages, in that order.
  const news = amaras.getByRole('button', { name: /Halima Sani.*The aso-oke is ready.*1/ });
  await news.waitFor();
  await picture(amaras, 'news');
  // Not above the visible part of the list.
  const search = amaras.getByRole('textbox', { name: 'Search messages...' });
  const [newsPlace, searchPlace] = [await news.boundingBox(), await search.boundingBox()];
  assert.ok(newsPlace && searchPlace && newsPlace.y > searchPlace.y);
  await news.tap();
  await read.waitFor();

  await press(amaras, 'Back');
  await amaras.getByRole('tab', { name: 'Dashboard' }).tap();
  await write(halimas, 'Shall I wrap it?');
  await amaras.getByRole('tab', { name: 'Chat, 1 unread' }).waitFor();
  // The message has arrived by now, as the tab counts it, but the chat isn't open. The one label
  // is still that of the first message.
  assert.equal(await read.count(), 1);

  // As from a notification.
  await amaras.goto(`${app.address}/messages?contactUid=${halima.id}`);
  await amaras.getByText('Shall I wrap it?').waitFor();
  await read.nth(1).waitFor();
  // This page was entered by address, without the list before it, and Back still has to lead to
  // the list.
  await press(amaras, 'Back');
  await amaras.getByText('Shall I wrap it?').waitFor();
  await picture(amaras, 'list');
  await halimas.goBack();
  await halimas.getByRole('tab', { name: /^Chat/ }).waitFor();
  await picture(halimas, 'narrow');
});
