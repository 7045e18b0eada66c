/*
 * Follows two finished works of one tailor, one with the consent of its client and one without,
 * and looks at what another person's phone shows of them. `addWork` starts and ends on the catalog
 * list and leaves a work private; `openSettings` chooses visibility but saves nothing, so the test
 * decides what happens next. The tailor's phone stays open throughout, and at the end a deletion
 * there must empty the catalog seen by the client.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openTab, picturesOf, press, see } from './phone';
import { openBusiness, openWorkspace, photoOf } from './tailors';

const app = startApp();
const picture = picturesOf('tailoring-works');

async function addWork(phone: Page, title: string, colour: string, consent: string) {
  await press(phone, 'Add Catalog Entry');
  await phone.getByLabel('Job Title *').fill(title);
  // Tried with the title alone, to see that the garment type is asked for; the second press goes
  // through.
  await press(phone, 'Next: Add Media');
  await see(phone, 'Garment type is required.');
  await phone.getByLabel('Garment Type *').fill('Agbada');
  // Without `exact` the name would match any label that contains it, such as a longer one around
  // `Allowed`.
  await phone.getByRole('radio', { name: consent, exact: true }).tap();
  await picture(phone, 'details');
  await press(phone, 'Next: Add Media');
  // The drawing is done before the wait for the chooser begins, so that wait covers nothing but
  // the press.
  const file = await photoOf(phone, colour);
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, 'Add Photo');
  await (await choosing).setFiles([file]);
  await phone.getByRole('radio', { name: 'Embroidery' }).tap();
  await picture(phone, 'label');
  await press(phone, 'Save Label');
  await picture(phone, 'media');
  await press(phone, 'Next: Review');
  await picture(phone, 'review');
  await press(phone, 'Save Catalog Entry');
  await see(phone, /^Only you see this work/);
  await press(phone, 'OK');
  await phone.getByRole('button', { name: new RegExp(`^${title}`) }).waitFor();
}

async function openSettings(phone: Page, title: string): Promise<void> {
  await phone.getByRole('button', { name: new RegExp(`^${title}`) }).tap();
  await picture(phone, 'entry');
  await press(phone, 'Catalog Settings');
  await phone.getByRole('radio', { name: 'Visible to clients' }).tap();
}

test('a client sees the finished works that may be shown, and no others', async () => {
  const [ann, bola] = [
    await createPerson(app.address, 'Ann Obi'),
    await createPerson(app.address, 'Bola Ade'),
  ];
  const tailor = await openBusiness(app, ann, 'Ace Fashion House', { width: 360 });
  await openTab(tailor, 'Catalog');
  await addWork(tailor, 'Royal Blue Agbada', '#2848b0', 'Allowed');
  await addWork(tailor, 'Secret Wedding Gown', '#b08a28', 'Not Recorded');
  await picture(tailor, 'list');
  // Consent for this work is `Not Recorded`, so choosing visibility brings up the demand for it.
  // The two steps back leave without saving, and the work stays private.
  await openSettings(tailor, 'Secret Wedding Gown');
  await see(tailor, /^Record client consent before/);
  await picture(tailor, 'settings');
  await press(tailor, 'Back');
  await press(tailor, 'Back');
  await openSettings(tailor, 'Royal Blue Agbada');
  await press(tailor, 'Continue to Review');
  await press(tailor, 'Save Catalog Entry');
  await see(tailor, 'Clients see this work in your Catalog.');
  await press(tailor, 'OK');
  await press(tailor, 'Storage & Media Policy');
  await picture(tailor, 'storage');

  const client = await openWorkspace(app, bola, 'Individual / Client');
  await openTab(client, 'Find Tailor');
  await openTab(client, 'Handshakes');
  await client.getByLabel(/^Enter tailor ID/).fill('Ace Fashion House');
  await press(client, 'Search Businesses');
  await client.getByRole('button', { name: /^Ace Fashion House/ }).tap();
  await press(client, 'Catalog');
  const work = client.getByRole('button', { name: /^Royal Blue Agbada/ });
  await work.waitFor();
  // `count` looks once and does not wait. It must come after the wait for the blue work, or an
  // unloaded list would also give 0.
  assert.equal(await client.getByText('Secret Wedding Gown').count(), 0);
  await picture(client, 'portfolio');
  await work.tap();
  await picture(client, 'work');
  // The name comes from the label chosen in `addWork`, and `1 of 1` from its single photo.
  await press(client, 'Embroidery, 1 of 1');
  await picture(client, 'viewer');
  await press(client, 'Close');

  await press(tailor, 'Back');
  await tailor.getByRole('button', { name: /^Royal Blue Agbada/ }).tap();
  await press(tailor, 'Delete');
  await press(tailor, 'Delete');
  await see(tailor, 'My Catalog');
  // The client goes back to the business and opens the catalog anew. The gown still exists there,
  // so the empty message also shows that a private work doesn't count.
  await press(client, 'Back');
  await press(client, 'Back');
  await press(client, 'Catalog');
  await see(client, 'No client-visible completed work');
});
