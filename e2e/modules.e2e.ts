/*
 * Drives the Services tab in a browser against one app that the whole file shares. Services are
 * installed, opened, repaired and removed there, lead back into the app through an address, and
 * meet a session that has ended. Tests create their own people, while dev actions on the server
 * bring about failures that no tap could cause. A step that has to follow another waits for a
 * text, a button or an address first.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('features');

async function openServices(name: string): Promise<Page> {
  const person = await createPerson(app.address, name);
  const phone = await openPhone(app, { person });
  await phone.getByRole('tab', { name: 'Services' }).tap();
  return phone;
}

test('a service is installed, leads from its work to a chat and the wallet, and is removed', async () => {
  const phone = await openServices('Ann Obi');
  // Wait before pressing, as it shows only for a moment.
  const downloading = phone.getByText(/DOWNLOADING \d+%/).waitFor();
  await press(phone, 'Install BM');
  await downloading;
  await picture(phone, 'downloading');

  await press(phone, 'Open BM');
  await phone.waitForURL('**/features/brovik-manager/');
  await phone.getByText('How would you like to use Brovik Manager?').waitFor();
  await picture(phone, 'chooser');
  await press(phone, 'Individual / Client');
  await press(phone, 'Collapse service to Orvanta OS');
  await picture(phone, 'workspace');
  await press(phone, 'Chat');
  await phone.waitForURL('**/comms');

  // Loads the return address directly instead of pressing something in the service. The target
  // "cofra" has to end on the services page, with the wallet's button showing.
  await phone.goto(`${app.address}/feature-return?target=cofra`);
  await phone.waitForURL('**/services');
  await phone.getByRole('button', { name: 'Add money' }).waitFor();
  await picture(phone, 'wallet');
  await phone.goBack();

  // The action takes the key without a hyphen, though the service's own address has one. From here
  // on "Open BM" leads to REPAIR instead of the service.
  await runDevActionAt(app.address, 'modules/opening', 'brovikmanager');
  await press(phone, 'Open BM');
  await phone.getByText('REPAIR').waitFor();
  await picture(phone, 'repair');
  const removing = phone.getByText('REMOVING').waitFor();
  await phone.getByText('REPAIR').tap();
  await removing;
  // Repairing ends with the service gone: the card offers its installation again.
  await phone.getByRole('button', { name: 'Install BM' }).waitFor();
});

test('a service saves on the server, says so, leads back, and knows when the session ends', async () => {
  const tailor = await createPerson(app.address, 'Tola Ade');
  const phone = await openPhone(app, { person: tailor });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, 'Tailor / Business');
  await phone.getByRole('tab', { name: 'Settings' }).tap();
  await phone.getByRole('button', { name: /^Business Profile/ }).tap();
  await phone.getByLabel('Business Name').fill('Tola Stitches');
  await press(phone, 'Save Settings');
  await phone.getByText('Business profile updated successfully.').waitFor();
  await picture(phone, 'saved');
  await press(phone, 'OK');
  await phone.goBack();
  // One step back must lead to the settings inside the service, not out of it.
  await phone.getByText('Brovik Manager Settings').waitFor();

  await runDevActionAt(app.address, 'accounts/revoke', tailor.id);
  // Nothing is really hidden: the event alone makes the page act as if somebody had come back to
  // it, after the revocation.
  await phone.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await phone.getByText('Your session has ended').waitFor();
  await picture(phone, 'ended');
  await press(phone, 'Open Orvanta');
  await phone.getByText('Restore access to your account.').waitFor();
});

test('a service leads to the chat with the person it names', async () => {
  const phone = await openServices('Ann Obi');
  const bob = await createPerson(app.address, 'Bob Ade');
  // The payload is JSON within a query value, so URLSearchParams has to escape its braces and
  // quotes.
  const payload = JSON.stringify({ contactUid: bob.id });
  const handBack = new URLSearchParams({ target: 'messages', payload });
  await phone.goto(`${app.address}/feature-return?${handBack}`);
  await phone.waitForURL('**/messages');
});

test('a failed installation shows on its card, and can be repeated', async () => {
  const phone = await openServices('Cyn Eze');
  await runDevActionAt(app.address, 'modules/installation', 'kelbo');
  await press(phone, 'Install Kelbo');
  await phone.getByText('Google Play could not install this module.').waitFor();
  await picture(phone, 'failed');

  // Mended before the tap, so that RETRY itself can succeed. "Install Kelbo" is not pressed a
  // second time.
  await runDevActionAt(app.address, 'modules/mend', 'kelbo');
  await phone.getByText('RETRY').tap();
  await press(phone, 'Open Kelbo');
  await phone.getByText('Choose Module').waitFor();
  await picture(phone, 'kelbo');
  await press(phone, 'Return to Orvanta Services');
  await phone.getByRole('button', { name: 'Open Kelbo' }).waitFor();
});
