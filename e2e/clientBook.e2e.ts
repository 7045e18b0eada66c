import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press, type SeededPerson } from './phone';

const app = startApp();
const picture = picturesOf('client-book');

const server = /\/(api|rest|realtime|storage)\//;

const openTab = (phone: Page, name: string) => phone.getByRole('tab', { name, exact: true }).tap();
const openFeature = (phone: Page) => phone.goto(`${app.address}/features/brovik-manager/`);
const untilShown = (phone: Page, text: string | RegExp) => phone.getByText(text).first().waitFor();

async function openWorkspace(person: SeededPerson, side: string, width = 412): Promise<Page> {
  const phone = await openPhone(app, { person, width });
  await openFeature(phone);
  await press(phone, side);
  return phone;
}

const openClient = async (person: SeededPerson) => openWorkspace(person, 'Individual / Client');
const openTailor = async (person: SeededPerson, width?: number) =>
  openWorkspace(person, 'Tailor / Business', width);

async function openBusiness(person: SeededPerson, name: string, width?: number): Promise<Page> {
  const phone = await openTailor(person, width);
  await openTab(phone, 'Settings');
  await phone.getByText('Business Profile').tap();
  await phone.getByLabel('Business Name').fill(name);
  await press(phone, 'Save Settings');
  await untilShown(phone, 'Business profile updated successfully.');
  await press(phone, 'OK');
  return phone;
}

async function askForHandshake(phone: Page, business: string): Promise<void> {
  await openTab(phone, 'Find Tailor');
  await openTab(phone, 'Handshakes');
  await phone.getByLabel(/^Enter tailor ID/).fill(business.toLowerCase());
  await press(phone, 'Search Businesses');
  await phone.getByRole('button', { name: new RegExp(`^${business}`) }).tap();
  await press(phone, 'Send Handshake to Found Tailor');
  await untilShown(phone, 'Handshake request sent to business.');
}

async function acceptHandshake(phone: Page, client: string): Promise<void> {
  await openTab(phone, 'C/C');
  await press(phone, `Accept ${client}`);
  await untilShown(phone, `${client} has been added to C/C.`);
  await press(phone, 'OK');
}

const openPerson = (phone: Page, name: string) =>
  phone.getByRole('button', { name: new RegExp(`^${name}.*job`, 's') }).tap();

test('a client is found, measured without a network, and known to two businesses', async () => {
  const [ann, cyn, bola] = [
    await createPerson(app.address, 'Ann Obi'),
    await createPerson(app.address, 'Cyn Musa'),
    await createPerson(app.address, 'Bola Ade'),
  ];
  const tailor = await openBusiness(ann, 'Ace Fashion House', 360);
  const client = await openClient(bola);
  await askForHandshake(client, 'Ace Fashion House');
  await picture(client, 'asked');
  await openTab(tailor, 'C/C');
  await tailor.getByRole('button', { name: 'Accept Bola Ade' }).waitFor();
  await picture(tailor, 'pending');
  await acceptHandshake(tailor, 'Bola Ade');
  await picture(tailor, 'clients');
  await openTab(client, 'Following');
  await untilShown(client, 'Ace Fashion House');

  // The card finds the entry that is there already.
  await openTab(tailor, 'Settings');
  await press(tailor, 'Send Card');
  await tailor.getByRole('button', { name: /^Bola Ade/ }).tap();
  await untilShown(tailor, /^Business Card sent to Bola Ade/);
  await picture(tailor, 'card-sent');
  await openTab(client, 'Received Cards');
  await untilShown(client, 'Fashion Business Card');
  await picture(client, 'card');
  await press(client, 'Save Tailor');
  await untilShown(client, 'Ace Fashion House has been saved to your Following list.');
  await press(client, 'OK');

  await tailor.context().route(server, (route) => route.abort());
  await openTab(tailor, 'C/C');
  await openPerson(tailor, 'Bola Ade');
  await press(tailor, 'Edit Measurement Summary');
  await tailor.getByLabel('Waist, cm').fill('88');
  await picture(tailor, 'measuring');
  await press(tailor, 'Save Measurements');
  await untilShown(tailor, /safe on this phone/);
  await openFeature(tailor);
  await press(tailor, 'Tailor / Business');
  await openTab(tailor, 'C/C');
  await openPerson(tailor, 'Bola Ade');
  await untilShown(tailor, '88');
  await picture(tailor, 'detail');
  await tailor.context().unroute(server);

  const otherPhone = await openTailor(ann);
  await openTab(otherPhone, 'C/C');
  await untilShown(otherPhone, 'MEASURED');

  const secondTailor = await openBusiness(cyn, 'Cyn Stitches');
  await askForHandshake(client, 'Cyn Stitches');
  await acceptHandshake(secondTailor, 'Bola Ade');
  await untilShown(secondTailor, 'NOT MEASURED');
  await openPerson(otherPhone, 'Bola Ade');
  await untilShown(otherPhone, '88');
});
