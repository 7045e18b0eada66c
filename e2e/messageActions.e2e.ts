/*
 * Acts on chat messages by holding, selecting and by keyboard, and checks what the other phone
 * then shows, between two people and in a group. The helpers find a message by its text, so after
 * an edit the next step has to use the new wording. Waits on the other phone part the steps, as a
 * change must have arrived before it can be acted on there. The offline stretches check that
 * changes made meanwhile go out afterwards, and that a message deleted before it was sent never
 * does.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import {
  createContacts,
  foundGroup,
  hold,
  message,
  openChat,
  openPhoneWithContacts,
  write,
} from './chats';
import {
  createPerson,
  openPhone,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
} from './phone';

let amara: SeededPerson;
let halima: SeededPerson;

const app = startApp(async (address) => {
  [amara, halima] = await createContacts(address, 'Amara Nwosu', 'Halima Sani');
});
const picture = picturesOf('actions');

/**
 * Holding the message brings up its actions, one of which is then pressed. With 'Close' the
 * actions go but the message stays selected, which the first test uses to select two.
 */
async function act(phone: Page, text: string, action: string) {
  await hold(message(phone, text));
  await press(phone, action);
}

async function deleteForEveryone(phone: Page, text: string) {
  await act(phone, text, 'Delete for everyone');
  // The first press only chose the action; this one confirms it.
  await press(phone, 'Delete');
}

async function edit(phone: Page, text: string, changed: string) {
  await act(phone, text, 'Edit message');
  // fill replaces the whole text, so the new wording is given in full.
  await phone.getByRole('textbox', { name: 'Message text' }).fill(changed);
  await press(phone, 'Save');
}

async function react(phone: Page, text: string, emoji: string) {
  await act(phone, text, 'React');
  await picture(phone, 'reactions');
  await press(phone, emoji);
}

test('what one does to messages reaches the other, in its order, also after a time offline', async () => {
  const amaras = await openPhoneWithContacts(app, amara, [halima]);
  const halimas = await openPhoneWithContacts(app, halima, [amara], { width: 360 });
  await openChat(amaras, 'Halima Sani');
  await openChat(halimas, 'Amara Nwosu');
  await write(amaras, 'The lace is here');
  await write(amaras, 'It costs 4,500');
  await message(halimas, 'It costs 4,500').waitFor();

  await react(halimas, 'The lace is here', '🔥');
  await message(amaras, '🔥').waitFor();
  await edit(amaras, 'It costs 4,500', 'It costs 5,400');
  await message(halimas, 'It costs 5,400').waitFor();
  await halimas.getByText(/^edited · /).waitFor();
  await act(halimas, 'It costs 5,400', 'Pin message');
  await act(halimas, 'The lace is here', 'Star message');
  // The selection has to be gone before the next hold, or that would meet a message list still in
  // selection.
  await halimas.getByText('1 selected').waitFor({ state: 'detached' });
  await act(halimas, 'It costs 5,400', 'Close');
  // While one message is selected, a plain tap adds another, hence the two selected below.
  await message(halimas, 'The lace is here').tap();
  await halimas.getByText('2 selected').waitFor();
  await picture(halimas, 'selected-360');
  await press(halimas, 'Forward selected messages');
  await halimas.getByText('2 selected').waitFor({ state: 'detached' });
  await picture(halimas, 'forwarded-360');

  await amaras.context().setOffline(true);
  await edit(amaras, 'It costs 5,400', 'It costs 5,000');
  // Refers to the wording edited a line above, so the edit has to show on this phone while it is
  // still offline.
  await react(amaras, 'It costs 5,000', '👍');
  await deleteForEveryone(amaras, 'The lace is here');
  await amaras.getByText('🚫 Message deleted').waitFor();
  await picture(amaras, 'offline');
  await amaras.context().setOffline(false);
  // The edit, the reaction and the deletion were all made offline, and each is awaited on the
  // other phone.
  await message(halimas, 'It costs 5,000').waitFor();
  await message(halimas, '👍').waitFor();
  await halimas.getByText('🚫 Message deleted').waitFor();

  await act(halimas, 'It costs 5,000', 'Delete for me');
  await message(halimas, 'It costs 5,000').waitFor({ state: 'detached' });
  await halimas.reload();
  await halimas.getByRole('tab', { name: /^Chat/ }).tap();
  await press(halimas, /Amara Nwosu/);
  // Shows that the chat is loaded again. Without it, the next wait would pass at once on a page
  // that is still empty.
  await halimas.getByText('🚫 Message deleted').waitFor();
  await message(halimas, 'It costs 5,000').waitFor({ state: 'detached' });
});

test('a contact can be written to at each visit, and a message acted on by keyboard', async () => {
  const phone = await openPhoneWithContacts(app, halima, [amara]);
  // Goes to the contacts and back before opening the chat, so this is not the first visit.
  await press(phone, 'Manage Contacts');
  await phone.getByRole('tab', { name: 'Dashboard' }).tap();
  await openChat(phone, 'Amara Nwosu');
  await write(phone, 'Is the lace ready?');
  // The accessible name of one's own message begins with 'You', and Enter on it does what holding
  // does by touch.
  await phone.getByRole('group', { name: /^You, .*Is the lace ready/ }).focus();
  await phone.keyboard.press('Enter');
  await press(phone, 'Reply');
  await phone.getByText('1 selected').waitFor({ state: 'detached' });
  await picture(phone, 'reply-by-keyboard');
});

test('a group sees what its members do to messages, and their author who has read them', async () => {
  const tunde = await createPerson(app.address, 'Tunde Bello');
  await runDevActionAt(app.address, 'people/connect', amara.id, tunde.id);
  const people = [amara, halima, tunde];
  const [amaras, halimas] = (await Promise.all(
    people.map((person) => openPhone(app, { person })),
  )) as [Page, Page];
  // The phones are open already, so the new group has to appear on them without a reload.
  await foundGroup(app, 'Ikeja Runners', amara, halima, tunde);
  for (const phone of [amaras, halimas]) {
    await phone.getByRole('tab', { name: /^Chat/ }).tap();
    await press(phone, /Ikeja Runners/);
    // Having the chat open on both phones lets the message count as read, which the message info
    // is asked for below.
    await phone.getByPlaceholder('Message…').waitFor();
  }
  await write(amaras, 'Six at the gate');
  await message(halimas, 'Six at the gate').waitFor();
  await edit(amaras, 'Six at the gate', 'Half past six at the gate');
  await message(halimas, 'Half past six at the gate').waitFor();
  await react(halimas, 'Half past six at the gate', '👍');
  await message(amaras, '👍').waitFor();
  await act(amaras, 'Half past six at the gate', 'Message Info');
  await message(amaras, 'READ').waitFor();
  await picture(amaras, 'info');
  // Sought within the dialog, as the chat behind it can have a Back button too.
  await amaras.getByRole('dialog').getByRole('button', { name: 'Back' }).tap();
  await deleteForEveryone(amaras, 'Half past six at the gate');
  await halimas.getByText('🚫 Message deleted').waitFor();

  await amaras.context().setOffline(true);
  await write(amaras, 'Sent to the wrong group');
  // Written and deleted while offline, so the message has never left the phone.
  await deleteForEveryone(amaras, 'Sent to the wrong group');
  await amaras.context().setOffline(false);
  await write(amaras, 'See you there');
  // This message was written last, so once it has arrived the deleted one would have too. Only
  // then does the count of 0 prove anything, as count() doesn't wait.
  await message(halimas, 'See you there').waitFor();
  assert.equal(await halimas.getByText('Sent to the wrong group').count(), 0);
});
