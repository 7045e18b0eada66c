import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press } from './phone';

const app = startApp();
const picture = picturesOf('cardSharing');

/** The file that the browser gets in place of the phone's share sheet. */
async function shared(phone: Page, button: string): Promise<{ name: string; content: Buffer }> {
  const [file] = await Promise.all([phone.waitForEvent('download'), press(phone, button)]);
  return { name: file.suggestedFilename(), content: await readFile(await file.path()) };
}

async function createCard(phone: Page, name: string): Promise<void> {
  await phone.goto(`${app.address}/bcg`);
  await press(phone, 'Continue to contact details');
  await phone.getByLabel('Card Name').fill(name);
  // What is left empty doesn't show on the card.
  const others = ['Profession or title', 'Company or brand', 'Phone number', 'Email address'];
  for (const label of [...others, 'Website', 'Tagline']) {
    await phone.getByLabel(`Card ${label}`).fill('');
  }
  await press(phone, 'Review card');
  await press(phone, 'Create editable card');
  await phone.getByRole('tab', { name: 'Preview' }).tap();
}

test('a card is reviewed, published, and leaves the phone as files', async () => {
  const person = await createPerson(app.address, 'Ngọzi Okafor');
  const phone = await openPhone(app, { person });
  await createCard(phone, 'Ngọzi Okafor');
  await picture(phone, 'tools');
  await press(phone, 'Publishing wizard');
  await phone.getByText('Checks passed.').waitFor();
  await picture(phone, 'ready');
  await press(phone, 'Confirm publishing');
  await press(phone, 'Publish card');
  await phone.getByText('Business card published at revision 1.').waitFor();
  await picture(phone, 'published');

  const png = await shared(phone, 'PNG');
  assert.match(png.name, /-front\.png$/);
  assert.equal(png.content.readUInt32BE(16), 1050);
  const pdf = await shared(phone, 'PDF');
  assert.equal(pdf.content.toString('latin1').match(/\/Type \/Page\b/g)?.length, 2);

  await press(phone, 'Contact vCard');
  await phone.getByLabel('vCard Display name').fill('Ngọzi Okafor');
  await picture(phone, 'contact-file');
  const { content } = await shared(phone, 'Export selected contact fields');
  assert.match(content.toString('utf8'), /\r\nFN:Ngọzi Okafor\r\n/);
});
