/*
 * Follows a tailor's client book from the request of a client to their measurements, and a
 * business card from a chat back to the business. Tailor and client act on pages of their own, and
 * a step on one side is confirmed by what appears on the other. The helpers at the top cover the
 * handshake, which asks on the client's phone and has to be accepted on the tailor's. Network
 * loss, a second phone and a second business show where measurements are kept and who gets to see
 * them.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createContacts, openChat, openPhoneWithContacts } from './chats';
import { createPerson, openTab, picturesOf, press, see, untilFilled } from './phone';
import { openBusiness, openWorkspace, saveBusiness } from './tailors';

const app = startApp();
const picture = picturesOf('client-book');

/**
 * Matches requests for data but not the pages themselves, so the feature can still be loaded while
 * these are blocked.
 */
const server = /\/(api|rest|realtime|storage)\//;

/**
 * Loads the page anew, so whatever is seen afterwards comes from storage or the server and not
 * from memory.
 */
const openFeature = (phone: Page) => phone.goto(`${app.address}/features/brovik-manager/`);

async function askForHandshake(phone: Page, business: string): Promise<void> {
  await openTab(phone, 'Find Tailor');
  await openTab(phone, 'Handshakes');
  // Typed in lower case although the business is written with capitals, so the search has to
  // ignore case.
  await phone.getByLabel(/^Enter tailor ID/).fill(business.toLowerCase());
  await press(phone, 'Search Businesses');
  await phone.getByRole('button', { name: new RegExp(`^${business}`) }).tap();
  await press(phone, 'Send Handshake to Found Tailor');
  await see(phone, 'Handshake request sent to business.');
}

async function acceptHandshake(phone: Page, client: string): Promise<void> {
  // The request must have been sent before, as its button carries the client's name. The closing
  // OK clears the dialog away for the next step.
  await openTab(phone, 'C/C');
  await press(phone, `Accept ${client}`);
  await see(phone, `${client} has been added to C/C.`);
  await press(phone, 'OK');
}

/**
 * The start of a name is enough, as in "Folake". The s flag lets the dot cross line breaks between
 * the name and the jobs in the label.
 */
const openPerson = (phone: Page, name: string) =>
  phone.getByRole('button', { name: new RegExp(`^${name}.*job`, 's') }).tap();

test('a client is found, measured without a network, and known to two businesses', async () => {
  const [ann, cyn, bola] = [
    await createPerson(app.address, 'Ann Obi'),
    await createPerson(app.address, 'Cyn Musa'),
    await createPerson(app.address, 'Bola Ade'),
  ];
  const tailor = await openBusiness(app, ann, 'Ace Fashion House', { width: 360 });
  const client = await openWorkspace(app, bola, 'Individual / Client');
  await askForHandshake(client, 'Ace Fashion House');
  await picture(client, 'asked');
  await openTab(tailor, 'C/C');
  await tailor.getByRole('button', { name: 'Accept Bola Ade' }).waitFor();
  await picture(tailor, 'pending');
  await acceptHandshake(tailor, 'Bola Ade');
  await picture(tailor, 'clients');
  // Accepting on the tailor's side is what puts the business on the client's list, without a step
  // by the client.
  await openTab(client, 'Following');
  await see(client, 'Ace Fashion House');

  // The card finds the entry that is there already.
  await openTab(tailor, 'Settings');
  await press(tailor, 'Send Card');
  await tailor.getByRole('button', { name: /^Bola Ade/ }).tap();
  await see(tailor, /^Business Card sent to Bola Ade/);
  await picture(tailor, 'card-sent');
  await openTab(client, 'Received Cards');
  await see(client, 'Fashion Business Card');
  await picture(client, 'card');
  await press(client, 'Save Tailor');
  await see(client, 'Ace Fashion House has been saved to your Following list.');
  await press(client, 'OK');

  // Blocks the whole context, so the block also outlives the reload further down.
  await tailor.context().route(server, (route) => route.abort());
  await openTab(tailor, 'C/C');
  await openPerson(tailor, 'Bola Ade');
  await press(tailor, 'Edit Measurement Summary');
  await tailor.getByLabel('Waist, cm').fill('88');
  await picture(tailor, 'measuring');
  await press(tailor, 'Save Measurements');
  // Without the server the app has to say that the measurements are kept on the phone, not that
  // they are saved as usual.
  await see(tailor, /safe on this phone/);
  // Reloaded while the server is still out of reach, so the 88 seen next can come from nowhere but
  // this phone.
  await openFeature(tailor);
  await press(tailor, 'Tailor / Business');
  await openTab(tailor, 'C/C');
  await openPerson(tailor, 'Bola Ade');
  await see(tailor, '88');
  await picture(tailor, 'detail');
  await tailor.context().unroute(server);

  // Another phone of the same tailor has none of the first one's storage. "MEASURED" there means
  // that the values reached the server after the block was lifted.
  const otherPhone = await openWorkspace(app, ann, 'Tailor / Business');
  await openTab(otherPhone, 'C/C');
  await see(otherPhone, 'MEASURED');

  const secondTailor = await openBusiness(app, cyn, 'Cyn Stitches');
  await askForHandshake(client, 'Cyn Stitches');
  await acceptHandshake(secondTailor, 'Bola Ade');
  // The same client starts unmeasured at the second business, so measurements aren't shared
  // between businesses. The first business must still have its 88 afterwards.
  await see(secondTailor, 'NOT MEASURED');
  await openPerson(otherPhone, 'Bola Ade');
  await see(otherPhone, '88');
});

test('a client who was written down is measured on a sheet of their own', async () => {
  const ann = await createPerson(app.address, 'Ann Obi');
  const tailor = await openWorkspace(app, ann, 'Tailor / Business', { width: 360 });
  await openTab(tailor, 'Settings');
  await tailor.getByText('Measurement Setup').tap();
  await press(tailor, 'Add Field');
  await tailor.getByLabel('Field Name').fill('Bicep');
  // The button that opened the form has the same name as the one that submits it, so the last one
  // is meant.
  await tailor.getByRole('button', { name: 'Add Field', exact: true }).last().tap();
  // The count includes the field just added.
  await see(tailor, '21 fields');
  await picture(tailor, 'setup');

  await openTab(tailor, 'C/C');
  await press(tailor, 'Add client');
  await tailor.getByLabel('Full Name').fill('Folake Adeyemi-Bankole');
  await tailor.getByLabel('Phone Number').fill('0803 555 0117');
  await tailor.getByRole('switch').tap();
  await picture(tailor, 'form');
  await press(tailor, 'Save Client Profile');
  // Saving a new profile leads straight to the measurements, where the field from the setup has to
  // be offered too.
  await tailor.getByLabel('Bicep, cm').fill('31');
  await press(tailor, 'Save Measurements');
  await see(tailor, 'Measurements saved for Folake Adeyemi-Bankole.');
  await press(tailor, 'OK');
  await press(tailor, 'Add client');
  await tailor.getByLabel('Full Name').fill('Chukwuemeka Obi');
  await press(tailor, 'Save Client Profile');
  await press(tailor, 'Skip for now');

  await openPerson(tailor, 'Folake');
  await press(tailor, 'Edit');
  // Entered as "0803 555 0117" and shown as "8035550117": the spaces and the leading zero are gone
  // when the form is opened again.
  await untilFilled(tailor.getByLabel('Phone Number'), '8035550117');
  assert.ok(await tailor.getByRole('switch', { checked: true }).isVisible());
  await tailor.getByLabel('Full Name').fill('Folake Adeyemi');
  await press(tailor, 'Save Client Profile');
  // After the new name is saved, the same client has to be still selected, with the measurement
  // from before.
  await tailor.getByRole('radio', { name: /^Folake Adeyemi/, checked: true }).waitFor();
  await untilFilled(tailor.getByLabel('Bicep, cm'), '31');
  await picture(tailor, 'worksheet');
  await tailor.getByRole('radio', { name: /^Chukwuemeka/ }).tap();
  // The sheet belongs to the selected client. The 31 of the one before must not stay in the field,
  // where it could be saved for the wrong person.
  await untilFilled(tailor.getByLabel('Bicep, cm'), '');
});

test('a card in a chat leads to its business', async () => {
  const [ann, bola] = await createContacts(app.address, 'Ann Obi', 'Bola Ade');
  const tailor = await openPhoneWithContacts(app, ann, [bola]);
  await openFeature(tailor);
  await press(tailor, 'Tailor / Business');
  await saveBusiness(tailor, 'Balogun Bespoke');
  await press(tailor, 'Send via Orvanta Chat');
  await tailor.getByRole('button', { name: /^Bola Ade/ }).tap();
  await see(tailor, /^Business Card sent via Orvanta Chat to Bola Ade/);

  // Opened after the card was sent, so the card has to be there from the history of the chat.
  const client = await openPhoneWithContacts(app, bola, [ann]);
  await openChat(client, 'Ann Obi');
  await see(client, 'Balogun Bespoke');
  await picture(client, 'chat');
  await press(client, 'Save · Follow · Request Service');
  await see(client, /is ready. Open Brovik Manager/);
  await openFeature(client);
  await see(client, /^Business Card Shop ID loaded: SHOP-BB/);
  // Nothing is typed before the search, as the card has already filled in the ID of the shop.
  await press(client, 'Search Businesses');
  await client.getByRole('button', { name: /^Balogun Bespoke/ }).waitFor();
});
