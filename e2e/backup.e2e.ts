import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { openChat, openPhoneWithContacts, write } from './chats';
import { createPerson, openPhone, openSection, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('backup');
const see = (phone: Page, text: string | RegExp) => phone.getByText(text).last().waitFor();

async function importFile(phone: Page, file: string | { name: string; text: string }) {
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, /^Import My Data/);
  const chosen =
    typeof file === 'string'
      ? file
      : { name: file.name, mimeType: 'application/json', buffer: Buffer.from(file.text) };
  await (await choosing).setFiles(chosen);
}

test('the words of a lost phone come back from an exported file', async () => {
  const amara = await createPerson(app.address, 'Amara Nwosu');
  const halima = await createPerson(app.address, 'Halima Sani');
  await runDevActionAt(app.address, 'people/connect', amara.id, halima.id);
  const lost = await openPhoneWithContacts(app, amara, [halima]);
  const halimas = await openPhoneWithContacts(app, halima, [amara]);
  await openChat(lost, 'Halima Sani');
  await openChat(halimas, 'Amara Nwosu');
  await write(lost, 'The gate code is on the blue paper');
  await see(halimas, 'The gate code is on the blue paper');
  await write(halimas, 'I have hidden the paper');
  await see(lost, 'I have hidden the paper');
  await press(lost, 'Back');

  await openSection(lost, 'Backup & Data');
  await see(lost, 'Never');
  await picture(lost, 'centre');
  const [file] = await Promise.all([lost.waitForEvent('download'), press(lost, /^Export My Data/)]);
  await see(lost, /was saved to the destination you selected/);
  await picture(lost, 'exported');
  await press(lost, 'OK');
  const path = await file.path();

  const found = await openPhone(app, { person: amara, width: 360 });
  // The words must come from the file.
  await found.context().route('**/rest/v1/ov_messages*', (route) => route.abort());
  await openSection(found, 'Backup & Data');
  await importFile(found, { name: 'half.json', text: '{"backupId": "BKP-' });
  await see(found, 'Invalid Orvanta import package');
  await press(found, 'OK');
  await importFile(found, path);
  await see(found, 'Import Preview');
  await picture(found, 'preview-360');
  await press(found, 'Restore');
  await see(found, 'Restore Complete');
  await press(found, 'OK');
  await found.getByRole('tab', { name: /^Chat/ }).tap();
  await press(found, /Halima Sani/);
  await see(found, 'The gate code is on the blue paper');
  await see(found, 'I have hidden the paper');
  await picture(found, 'restored-360');
});

test('the phone goes back to its latest backup, once the person has read what that costs', async () => {
  const bola = await createPerson(app.address, 'Bola Ade');
  const phone = await openPhone(app, { person: bola });
  await openSection(phone, 'Backup & Data');
  await press(phone, /^Restore Latest Backup/);
  await see(phone, 'No local Orvanta backup was found on this device.');
  await press(phone, 'OK');
  await press(phone, /^Backup Now/);
  await see(phone, /^Backup created/);
  await press(phone, 'OK');
  await press(phone, /^Restore Latest Backup/);
  await press(phone, 'Replace');
  await see(phone, 'Replace What Is on This Phone?');
  await picture(phone, 'replace');
  await press(phone, 'Replace');
  await see(phone, /^Eligible modules restored by replace/);
  await press(phone, 'OK');
  for (const category of ['Contacts', 'App Preferences', 'Recent Calls', 'Local Messages']) {
    await phone.getByRole('switch', { name: category }).tap();
  }
  await see(phone, 'At least one backup category must remain selected.');
});
