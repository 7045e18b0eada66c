/*
 * Makes cards in the studio in three ways: from a template, from answers about a company, and from
 * a picture of a finished card. `openStudio` gives each test a new person, whose library starts
 * without the cards of the other test. The version shown beside the saved state is the signal to
 * go on, which is why `untilSaved` follows each step that stores a card.
 */
import assert from 'node:assert/strict';
import { join } from 'node:path';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { fingerOn } from './finger';
import { createPerson, openPhone, picturesOf, press } from './phone';

const app = startApp();
const picture = picturesOf('cards');
/**
 * Resolved from this folder, so it doesn't depend on where the tests are started. The same picture
 * serves as the company's logo and as the finished card.
 */
const logo = join(__dirname, '../assets/icon.png');

async function openStudio(name: string, width?: number): Promise<Page> {
  const person = await createPerson(app.address, name);
  const phone = await openPhone(app, { person, width });
  await phone.goto(`${app.address}/bcg`);
  await phone.getByText('My card designs').waitFor();
  return phone;
}

/**
 * Without `exact`, “UNSAVED · v1” would match as well, since it contains the wanted words, and
 * version 1 would also match version 10.
 */
const untilSaved = (phone: Page, version: number) =>
  phone.getByText(`SAVED · v${version}`, { exact: true }).waitFor();

async function choosePicture(phone: Page, button: string): Promise<void> {
  // Both start together, with the wait first, so that the chooser can't open unnoticed.
  const [chooser] = await Promise.all([phone.waitForEvent('filechooser'), press(phone, button)]);
  await chooser.setFiles(logo);
}

test('a template becomes a card with the own details, which a finger arranges', async () => {
  const phone = await openStudio('Ngozi Okafor');
  await picture(phone, 'templates');
  await phone.getByRole('radio', { name: 'Select Creative Coral card template' }).tap();
  await press(phone, 'Continue to contact details');
  await phone.getByLabel('Card Name').fill('Ngozi Okafor');
  await phone.getByLabel('Card Phone number').fill('+234 803 555 0101');
  await phone.getByLabel('Card Website').fill('');
  await picture(phone, 'details');
  await press(phone, 'Review card');
  await picture(phone, 'both-sides');
  await press(phone, 'Create editable card');
  await untilSaved(phone, 1);

  const area = await phone
    .getByRole('img', { name: 'Creative Coral — My Business Card, front' })
    .boundingBox();
  // `boundingBox` gives null for an element that isn't visible. The assertion stops the test there
  // and narrows the type for the sums below.
  assert.ok(area);
  // A fifth of the width and two fifths of the height into the card. The name must lie there in
  // this template, as the text field checked further down shows what the finger has caught.
  const [x, y] = [area.x + area.width * 0.2, area.y + area.height * 0.4];
  const finger = await fingerOn(phone);
  await finger.down(x, y);
  // Five moves of 4 pixels each go from x + 4 to x + 20 at the same height, which gives the “20,
  // 0” expected next. The finger stays down until the picture is taken.
  for (let step = 1; step <= 5; step++) await finger.move(x + step * 4, y);
  await phone.getByText('Moving · 20, 0').waitFor();
  await picture(phone, 'moving');
  await finger.up();
  await phone.getByText('UNSAVED · v1').waitFor();

  await phone.getByRole('tab', { name: 'Typography' }).tap();
  const words = phone.getByLabel('Text to insert or apply (multiple lines supported)');
  assert.equal(await words.inputValue(), 'Ngozi Okafor');
  await words.fill('Ngozi O.');
  await press(phone, 'Apply text');
  // Searches the drawing alone, so words elsewhere on the page don't count as applied.
  await phone.locator('svg').getByText('Ngozi O.').waitFor();
  await press(phone, 'Undo');
  await phone.locator('svg').getByText('Ngozi Okafor').waitFor();
  await picture(phone, 'typography');
  await press(phone, 'Save card design');
  await untilSaved(phone, 2);

  // A restart comes back to the card that was open.
  await phone.goto(app.address);
  // The plain address was opened, not the studio's, so the app itself must have remembered the
  // open card.
  await untilSaved(phone, 2);
  await press(phone, 'Cards');
  await phone.getByText('Revision 2 · landscape · draft').waitFor();
  await picture(phone, 'library');
});

test('a company gets a card from answers, and a finished card is taken as it is', async () => {
  const phone = await openStudio('Kemi Bello', 360);
  const next = () => press(phone, 'Next business card step');
  await phone.getByRole('radio', { name: 'Company card builder' }).tap();
  // Nothing has been filled in yet, so the step must refuse and stay where it is.
  await next();
  await phone.getByText('Enter your company, name and position before continuing.').waitFor();
  await choosePicture(phone, 'Choose company logo');
  await phone.getByLabel('BCG Company name').fill('Bello & Daughters');
  await phone.getByLabel('BCG Full name and qualifications').fill('Kemi Bello');
  await phone.getByLabel('BCG Position under name').fill('Founder');
  await next();
  await phone.getByLabel('BCG Phone number').fill('+234 803 555 0202');
  await next();
  // The line break separates two services within one field.
  await phone.getByLabel('BCG Company services').fill('Catering\nCakes');
  await next();
  await phone.getByRole('radio', { name: 'Mixed colours' }).tap();
  await picture(phone, 'company-colours');
  await next();
  await press(phone, 'Create company business card');
  // This way of creating a card arrives at version 2, whereas the template card was awaited at
  // version 1. The uploaded card below also ends at 2.
  await untilSaved(phone, 2);
  // Checks that the logo is in the drawing, without requiring the browser to regard it as visible.
  await phone.locator('image').waitFor({ state: 'attached' });
  await picture(phone, 'company');

  await press(phone, 'Cards');
  await phone.getByRole('radio', { name: 'Upload existing card' }).tap();
  await choosePicture(phone, 'Upload existing card front');
  await phone.getByLabel('Existing card label').fill('The printed one');
  await press(phone, 'Save uploaded business card');
  await untilSaved(phone, 2);
  await press(phone, 'Cards');
  // Both cards must be in the library: the uploaded one under its label, and the company's under a
  // name made from the company name.
  await phone.getByRole('button', { name: 'The printed one' }).waitFor();
  await phone.getByRole('button', { name: 'Bello & Daughters — Business Card' }).waitFor();
});
