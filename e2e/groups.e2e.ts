import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { openPhoneWithContacts, write } from './chats';
import { createPerson, picturesOf, press, runDevActionAt, type SeededPerson } from './phone';

let people: SeededPerson[];

const app = startApp(async (address) => {
  const names = ['Amara Nwosu', 'Halima Sani', 'Tunde Bello', 'Musa Danjuma'];
  people = await Promise.all(names.map((name) => createPerson(address, name)));
  const [amara, ...others] = people as [SeededPerson, ...SeededPerson[]];
  for (const { id } of others) await runDevActionAt(address, 'people/connect', amara.id, id);
});
const picture = picturesOf('groups');

const message = (phone: Page, text: string) => phone.getByText(text, { exact: true }).last();

const openChats = (phone: Page) => phone.getByRole('tab', { name: /^Chat/ }).tap();

const phoneOf = (person: SeededPerson) => {
  const contacts = people.filter((other) => other !== person);
  return openPhoneWithContacts(app, person, contacts);
};

const closeInfo = (phone: Page) =>
  phone.getByRole('dialog', { name: 'Group Info' }).getByRole('button', { name: 'Back' }).tap();

async function joinGroup(phone: Page): Promise<void> {
  await openChats(phone);
  await press(phone, /You have been invited to join/);
  await press(phone, 'JOIN GROUP');
  await press(phone, 'Open Chats');
  await press(phone, /Ikeja Runners/);
  await phone.getByPlaceholder('Message…').waitFor();
}

test('four people found a group, run it, talk aside and leave it', async () => {
  const phones = await Promise.all(people.map(phoneOf));
  const [amaras, halimas, tundes, musas] = phones as [Page, Page, Page, Page];
  await openChats(amaras);
  await amaras.getByRole('radio', { name: 'Groups' }).tap();
  await press(amaras, 'New group');
  await amaras.getByLabel('Group Name').fill('Ikeja Runners');
  await picture(amaras, 'studio-details');
  await press(amaras, 'Next: Add Members');
  for (const name of [/Halima Sani/, /Tunde Bello/]) {
    await amaras.getByRole('checkbox', { name }).tap();
  }
  await picture(amaras, 'studio-members');
  await press(amaras, 'Review Group');
  await picture(amaras, 'studio-review');
  await press(amaras, 'Create Group');
  await amaras.getByPlaceholder('Message…').waitFor();
  await picture(amaras, 'founded');

  await openChats(halimas);
  await press(halimas, /You have been invited to join/);
  await halimas.getByText('JOIN GROUP').waitFor();
  await picture(halimas, 'invitation');
  await press(halimas, 'Back');
  await joinGroup(halimas);
  await joinGroup(tundes);
  await write(amaras, '5:30 at the gate');
  await message(tundes, '5:30 at the gate').waitFor();

  await press(amaras, 'Ikeja Runners, group info');
  await amaras.getByText('Group Info').waitFor();
  await amaras.getByText('OWNER', { exact: true }).waitFor();
  await picture(amaras, 'info');
  await press(amaras, 'ADD');
  await amaras.getByRole('checkbox', { name: /Musa Danjuma/ }).tap();
  await picture(amaras, 'add-members');
  await press(amaras, 'Invite 1 person');
  await joinGroup(musas);
  await press(amaras, 'Make Halima Sani an admin');
  await press(amaras, 'Make Admin');
  await amaras.getByText('ADMIN', { exact: true }).waitFor();
  await press(amaras, 'Edit the purpose');
  await amaras.getByLabel('Group purpose').fill('Running on Saturdays');
  await press(amaras, 'Save Purpose');
  await amaras.getByText('Running on Saturdays').waitFor();
  await amaras.mouse.wheel(0, 3000);
  await picture(amaras, 'info-end');

  // What was written before he joined comes from Amara's phone.
  await press(musas, 'Ikeja Runners, group info');
  await press(musas, 'REQUEST PAST CONVERSATION');
  await press(musas, 'OK');
  await musas.getByText('REQUEST PENDING').waitFor();
  await picture(musas, 'history-asked');
  await press(amaras, 'APPROVE');
  await press(amaras, 'OK');
  await musas.getByText('Past conversation received').waitFor();
  await press(musas, 'OK');
  await closeInfo(musas);
  await message(musas, '5:30 at the gate').waitFor();
  await picture(musas, 'history');

  await press(amaras, 'Seclude Musa Danjuma');
  await press(amaras, 'Start');
  await amaras.getByPlaceholder('Message privately…').fill('A shirt for Musa?');
  await press(amaras, 'Send message');
  await press(halimas, 'Ikeja Runners, group info');
  await press(halimas, /Seclusion Discussion/);
  await message(halimas, 'A shirt for Musa?').waitFor();
  await halimas.getByPlaceholder('Message privately…').fill('Yes, in green');
  await press(halimas, 'Send message');
  await message(amaras, 'Yes, in green').waitFor();
  await picture(amaras, 'seclusion');
  await press(halimas, 'Back');

  await press(halimas, 'Ikeja Runners, group info');
  await press(halimas, 'Remove Tunde Bello');
  await picture(halimas, 'remove');
  await press(halimas, 'Remove');
  await tundes.getByText('You were removed from this group.').waitFor();
  await picture(tundes, 'removed');
  await press(musas, 'Ikeja Runners, group info');
  await musas.getByText('LEAVE GROUP').waitFor();
  assert.equal(await musas.getByText('Your private branches').count(), 0);
  await picture(musas, 'info-member');
  await press(musas, 'LEAVE GROUP');
  await press(musas, 'Leave Group');
  await press(musas, 'OK');
  await musas.getByText('You left this group.').waitFor();
  await picture(musas, 'left');
});
