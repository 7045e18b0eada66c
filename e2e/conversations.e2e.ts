import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Browser, Page } from 'playwright-core';

import type { LocalServices } from '../backend/server';
import {
  actOutside,
  createPerson,
  launchBrowser,
  openPhone,
  remember,
  type SeededPerson,
} from './phone';
import { startEmptyServices } from './services';

let services: LocalServices;
let browser: Browser;

before(async () => {
  [services, browser] = await Promise.all([startEmptyServices(), launchBrowser()]);
});

after(async () => {
  await browser.close();
  await services.stop();
});

const picture = (phone: Page, name: string) =>
  phone.screenshot({ path: `e2e/screenshots/conversations-${name}.png` });

const press = (phone: Page, name: string | RegExp) =>
  phone.getByRole('button', { name, exact: true }).tap();

async function write(phone: Page, text: string) {
  await phone.getByRole('textbox', { name: 'Message' }).fill(text);
  await press(phone, 'Send message');
  await phone.getByText(text).waitFor();
}

/** A phone that shows the person's conversations. */
async function openPhoneOf(person: SeededPerson, contact: SeededPerson, width?: number) {
  const phone = await openPhone(browser, services.address, { person, width });
  const contacts = [{ ovUserId: contact.id, name: contact.name, phone: contact.phone }];
  const key = `orvanta:contacts:v1:${person.id}`;
  await remember(phone, services.address, { [key]: JSON.stringify(contacts) });
  await phone.goto(`${services.address}/comms`);
  return phone;
}

test('the list tells what was written, and only a chat that is seen counts as read', async () => {
  const amara = await createPerson(services.address, 'Amara Nwosu');
  const halima = await createPerson(services.address, 'Halima Sani');
  await actOutside(services.address, 'people/connect', amara.id, halima.id);
  const amaras = await openPhoneOf(amara, halima);
  const halimas = await openPhoneOf(halima, amara, 360);

  await press(halimas, /Amara Nwosu/);
  await write(halimas, 'The aso-oke is ready');
  await press(amaras, /Halima Sani.*The aso-oke is ready.*1/);
  await halimas.getByLabel('read').waitFor();

  // Amara looks at something else.
  await press(amaras, 'Back');
  await amaras.getByRole('tab', { name: 'Dashboard' }).tap();
  await write(halimas, 'Shall I wrap it?');
  await amaras.getByRole('tab', { name: 'Chat, 1 unread' }).waitFor();
  assert.equal(await halimas.getByLabel('read').count(), 1);

  // The way from a notification.
  await amaras.goto(`${services.address}/messages?contactUid=${halima.id}`);
  await amaras.getByText('Shall I wrap it?').waitFor();
  await halimas.getByLabel('read').nth(1).waitFor();
  await press(amaras, 'Back');
  await amaras.getByText('Shall I wrap it?').waitFor();
  await picture(amaras, 'list');
  await press(halimas, 'Back');
  await picture(halimas, 'narrow');
});
