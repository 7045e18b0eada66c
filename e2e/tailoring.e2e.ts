/*
 * Follows one tailor's business profile through saving, reopening without the server, and a change
 * of person on the same phone. The order matters: the profile must be saved before the server is
 * cut off, and the server must be back before the second person signs in, whose form has to be
 * empty. openBusinessSettings starts from the question of how to use the manager, which is asked
 * after each opening.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import {
  createPerson,
  openPhone,
  openTab,
  picturesOf,
  press,
  seedAccount,
  untilFilled,
} from './phone';

const app = startApp();
const picture = picturesOf('tailoring');

async function openBusinessSettings(phone: Page): Promise<void> {
  await press(phone, 'Tailor / Business');
  await openTab(phone, 'Settings');
  await phone.getByText('Business Profile').tap();
}

/**
 * Matches a form like SHOP-ABC-1234. The first match is enough where the page shows it more than
 * once.
 */
const shopId = (phone: Page) => phone.getByText(/^SHOP-[A-Z]{3}-\d{4}$/).first();

test('a tailor finds the business again without a network, and the next person doesn’t', async () => {
  const ann = await createPerson(app.address, 'Ann Obi');
  const phone = await openPhone(app, { person: ann, width: 360 });
  await openTab(phone, 'Services');
  await press(phone, 'Install BM');
  await press(phone, 'Open BM');
  await phone.waitForURL('**/features/brovik-manager/');
  await phone.getByText('How would you like to use Brovik Manager?').waitFor();
  await openBusinessSettings(phone);
  await phone.getByLabel('Business Name').fill('Ace Fashion House');
  await phone.getByRole('checkbox', { name: 'Agbada' }).tap();
  await picture(phone, 'settings');
  await press(phone, 'Save Settings');
  await phone.getByText('Business profile updated successfully.').waitFor();
  await press(phone, 'OK');
  // Kept to compare with the ID shown later without the server.
  const saved = await shopId(phone).textContent();
  await picture(phone, 'saved');

  await press(phone, 'Back to Services');
  await phone.waitForURL('**/services');
  const server = /\/(api|rest|realtime|storage)\//;
  // Cuts off only the server's data. The pages themselves still load, which they would not have to
  // under setOffline.
  await phone.context().route(server, (route) => route.abort());
  await press(phone, 'Open BM');
  await openBusinessSettings(phone);
  await phone.getByText('You can save as soon as your profile has loaded.').waitFor();
  // The message above shows first, so the field is filled a moment later and can't be read at
  // once.
  await untilFilled(phone.getByLabel('Business Name'), 'Ace Fashion House');
  assert.equal(await shopId(phone).textContent(), saved);
  assert.ok(await phone.getByRole('checkbox', { name: 'Agbada', checked: true }).isVisible());
  await picture(phone, 'offline');

  await phone.context().unroute(server);
  // Puts another account on the same phone, without clearing what the first person left.
  await seedAccount(phone, app.address, await createPerson(app.address, 'Bob Ade'));
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await openBusinessSettings(phone);
  await phone.getByText('You get it when you save your settings.').waitFor();
  assert.equal(await phone.getByLabel('Business Name').inputValue(), '');
  // An empty field alone would not do, as the name could still stand elsewhere on the page.
  assert.equal(await phone.getByText('Ace Fashion House').count(), 0);
});
