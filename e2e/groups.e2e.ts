/*
 * Takes a group through its whole life on four phones: founding, joining, inviting, a private
 * discussion, a new phone, removal, leaving and deletion. It is one long test, and its helpers
 * rely on the screen where the previous one stopped. `inviteMusa`, for example, leaves Amara in
 * the group info, where the steps up to the private discussion find their buttons. What one person
 * does is mostly checked on the phone of another.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { message, openPhoneWithContacts, write } from './chats';
import { createPerson, picturesOf, press, runDevActionAt, type SeededPerson } from './phone';

/**
 * Filled while the app starts, before any phone is opened. The order is that of the names, as
 * `Promise.all` keeps it, and both `people[1]` for Halima and the unpacking in the test depend on
 * it.
 */
let people: SeededPerson[];

const app = startApp(async (address) => {
  const names = ['Amara Nwosu', 'Halima Sani', 'Oluwaseun Adebayo-Williams', 'Musa Danjuma'];
  people = await Promise.all(names.map((name) => createPerson(address, name)));
  const [amara, ...others] = people as [SeededPerson, ...SeededPerson[]];
  for (const { id } of others) await runDevActionAt(address, 'people/connect', amara.id, id);
});
const picture = picturesOf('groups');

const openChats = (phone: Page) => phone.getByRole('tab', { name: /^Chat/ }).tap();

const phoneOf = (person: SeededPerson) => {
  const contacts = people.filter((other) => other !== person);
  // One of the phones is narrow.
  return openPhoneWithContacts(app, person, contacts, { width: person === people[1] ? 360 : 412 });
};

const openInfo = (phone: Page) => press(phone, /^Ikeja Runners, group info/);
/**
 * Looked up inside the dialog, because a chat behind it can have a Back button too.
 */
const closeInfo = (phone: Page) =>
  phone.getByRole('dialog', { name: 'Group Info' }).getByRole('button', { name: 'Back' }).tap();

/**
 * Ends only when the message field is there, the sign of a member who may write; the test later
 * checks that someone removed no longer has it.
 */
async function joinGroup(phone: Page): Promise<void> {
  await openChats(phone);
  // A notification may say the same above the list.
  await press(phone, /^Ikeja Runners[^]*You have been invited to join/);
  await phone.getByText('JOIN GROUP').waitFor();
  await picture(phone, 'invitation');
  await press(phone, 'JOIN GROUP');
  await press(phone, 'Open Chats');
  await press(phone, /Ikeja Runners/);
  await phone.getByPlaceholder('Message…').waitFor();
}

/**
 * Musa is left out on purpose of the members chosen here, as he is invited later and then has to
 * ask for the earlier messages.
 */
async function foundGroup(amara: Page): Promise<void> {
  await openChats(amara);
  await amara.getByRole('radio', { name: 'Groups' }).tap();
  await press(amara, 'New group');
  await amara.getByLabel('Group Name').fill('Ikeja Runners');
  await picture(amara, 'studio-details');
  await press(amara, 'Next: Add Members');
  for (const name of [/Halima Sani/, /Oluwaseun/]) {
    await amara.getByRole('checkbox', { name }).tap();
  }
  await picture(amara, 'studio-members');
  await press(amara, 'Review Group');
  await picture(amara, 'studio-review');
  await press(amara, 'Create Group');
  await amara.getByPlaceholder('Message…').waitFor();
}

async function inviteMusa(amara: Page): Promise<void> {
  await openInfo(amara);
  await amara.getByText('OWNER', { exact: true }).waitFor();
  await picture(amara, 'info');
  await press(amara, 'ADD');
  await amara.getByRole('checkbox', { name: /Musa Danjuma/ }).tap();
  await picture(amara, 'add-members');
  await press(amara, 'Invite 1 person');
  // Waiting starts before the press and is awaited after it; the other way round, the event could
  // pass unnoticed.
  const choosing = amara.waitForEvent('filechooser');
  await press(amara, 'Add group photo');
  await (await choosing).setFiles('assets/icon.png');
  await amara.getByRole('button', { name: 'Change group photo' }).waitFor();
  await picture(amara, 'photo');
}

/** What was written before he joined comes from Amara's phone. */
async function handOnHistory(amara: Page, musa: Page): Promise<void> {
  await openInfo(musa);
  await press(musa, 'REQUEST PAST CONVERSATION');
  await press(musa, 'OK');
  await musa.getByText('REQUEST PENDING').waitFor();
  await picture(musa, 'history-asked');
  await press(amara, 'APPROVE');
  await press(amara, 'OK');
  await musa.getByText('Past conversation received').waitFor();
  await press(musa, 'OK');
  await closeInfo(musa);
  await message(musa, '5:30 at the gate').waitFor();
  await picture(musa, 'history');
}

async function talkWithoutMusa(amara: Page, halima: Page): Promise<void> {
  await press(amara, 'Seclude Musa Danjuma');
  await press(amara, 'Start');
  await amara.getByPlaceholder('Message privately…').fill('A shirt for Musa?');
  await press(amara, 'Send message');
  // Halima has to be told by the button itself, so this is checked before she opens the info.
  await halima.getByRole('button', { name: /group info, something waits for you/ }).waitFor();
  await picture(halima, 'waiting-360');
  await openInfo(halima);
  await press(halima, /Seclusion Discussion/);
  await message(halima, 'A shirt for Musa?').waitFor();
  await halima.getByPlaceholder('Message privately…').fill('Yes, in green');
  await press(halima, 'Send message');
  await message(amara, 'Yes, in green').waitFor();
  await picture(halima, 'seclusion-360');
  // Both go back to the group's chat, where the next steps on Amara's phone begin.
  for (const phone of [amara, halima]) await press(phone, 'Back');
}

/** Halima's next phone gets the keys from those of the others. */
async function replacePhone(halima: Page): Promise<Page> {
  // Closing the context throws away its storage, so the phone opened next for the same person
  // starts empty and both old messages have to reach it again. The page passed in is unusable from
  // here on; callers must continue with the one returned.
  await halima.context().close();
  const phone = await phoneOf(people[1]!);
  await openChats(phone);
  await press(phone, /Ikeja Runners/);
  await message(phone, '5:30 at the gate').waitFor();
  await openInfo(phone);
  await press(phone, /Seclusion Discussion/);
  await message(phone, 'A shirt for Musa?').waitFor();
  await picture(phone, 'new-phone');
  await press(phone, 'Back');
  return phone;
}

test('four people found a group, run it, talk aside and leave it', async () => {
  const phones = await Promise.all(people.map(phoneOf));
  const [amara, halimasFirst, seun, musa] = phones as [Page, Page, Page, Page];
  await foundGroup(amara);
  for (const phone of [halimasFirst, seun]) await joinGroup(phone);
  // Written before Musa joins, so that it can later show whether the past conversation reached him
  // and Halima's new phone.
  await write(amara, '5:30 at the gate');
  await message(seun, '5:30 at the gate').waitFor();

  await inviteMusa(amara);
  await joinGroup(musa);
  await press(amara, 'Make Halima Sani an admin');
  await press(amara, 'Make Admin');
  await amara.getByText('ADMIN', { exact: true }).waitFor();
  await handOnHistory(amara, musa);
  await talkWithoutMusa(amara, halimasFirst);
  const halima = await replacePhone(halimasFirst);

  await openInfo(halima);
  await picture(halima, 'info-360');
  // Halima became an admin on her first phone, so this also shows that her role still holds on the
  // new one.
  await press(halima, 'Remove Oluwaseun Adebayo-Williams');
  await press(halima, 'Remove');
  await halima
    .getByLabel('Remove Oluwaseun Adebayo-Williams')
    .first()
    .waitFor({ state: 'detached' });
  await closeInfo(halima);
  await seun.getByText('You were removed from this group.').waitFor();
  await write(amara, 'At six on Sunday');
  // `count` does not wait. Once Musa has the message it has been delivered, which gives the check
  // for zero on the removed phone some weight.
  await message(musa, 'At six on Sunday').waitFor();
  assert.equal(await seun.getByText('At six on Sunday').count(), 0);
  assert.equal(await seun.getByPlaceholder('Message…').count(), 0);
  await picture(seun, 'removed');

  await openInfo(musa);
  // Waiting for this button makes sure the info has been drawn before the absence of the branches
  // is checked.
  await musa.getByText('LEAVE GROUP').waitFor();
  assert.equal(await musa.getByText('Your private branches').count(), 0);
  await press(musa, 'LEAVE GROUP');
  await press(musa, 'Leave Group');
  await press(musa, 'OK');
  await musa.getByText('You left this group.').waitFor();
  await picture(musa, 'left');

  await openInfo(amara);
  await press(amara, 'Rename the group');
  await amara.getByLabel('Group name').fill('Ikeja Walkers');
  await press(amara, 'Save Name');
  await press(amara, 'DELETE GROUP FOR EVERYONE');
  // The name to confirm is the new one, so the renaming has to be saved before the deletion
  // starts.
  await amara.getByLabel('Exact Group name').fill('Ikeja Walkers');
  await picture(amara, 'delete');
  await press(amara, 'Delete Group');
  await halima.getByText('This group has been deleted.').waitFor();
});
