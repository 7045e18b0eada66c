import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press, type SeededPerson } from './phone';

const app = startApp();
const picture = picturesOf('tailoring-market');

const openTab = (phone: Page, name: string) => phone.getByRole('tab', { name, exact: true }).tap();
const untilShown = (phone: Page, text: string | RegExp) => phone.getByText(text).first().waitFor();

async function openMarket(person: SeededPerson, side: string, width?: number): Promise<Page> {
  const phone = await openPhone(app, { person, width });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, side);
  await openTab(phone, 'Market');
  return phone;
}

/** A picture of one colour, drawn by the phone itself. */
async function photoOf(phone: Page, colour: string) {
  const encoded = await phone.evaluate((fill) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 300, height: 400 });
    const pen = canvas.getContext('2d')!;
    pen.fillStyle = fill;
    pen.fillRect(0, 0, 300, 400);
    return canvas.toDataURL('image/png').split(',')[1]!;
  }, colour);
  return { name: 'garment.png', mimeType: 'image/png', buffer: Buffer.from(encoded, 'base64') };
}

/** Goes through the seven steps of the form. */
async function listGarment(phone: Page, garment: string, price: string): Promise<void> {
  await press(phone, 'List Garment');
  await phone.getByLabel('Search garments...').fill(garment);
  await phone.getByRole('radio', { name: garment, exact: true }).tap();
  await picture(phone, 'garment');
  await press(phone, 'Next: Size →');
  await phone.getByRole('radio', { name: 'XL', exact: true }).tap();
  await phone.getByLabel('Fit note (optional)').fill('loose fit');
  await picture(phone, 'size');
  await press(phone, 'Next: Fabric →');
  await phone.getByLabel('Search fabrics...').fill('Moonlight Aso-oke');
  await press(phone, 'Add “Moonlight Aso-oke” as custom fabric');
  await picture(phone, 'fabric');
  await press(phone, 'Next: Details →');
  await phone.getByLabel('Description *').fill('Worn once for a photograph.');
  await picture(phone, 'details');
  await press(phone, 'Next: Price →');
  await phone.getByLabel('ASKING PRICE').fill(price);
  await phone.getByLabel('MINIMUM ACCEPTABLE PRICE').fill('30000');
  await picture(phone, 'price');
  await press(phone, 'Next: Media →');
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, 'Add Photo');
  await (await choosing).setFiles([await photoOf(phone, '#2B3D84')]);
  await phone.getByRole('button', { name: 'Remove Photo 1' }).waitFor();
  await picture(phone, 'media');
  await press(phone, 'Next: Review →');
  await picture(phone, 'review');
  await press(phone, 'Publish Listing');
  await untilShown(phone, `${garment} is live in Market.`);
  await press(phone, 'OK');
}

test('a garment that one phone lists is found by another', async () => {
  const [ann, bola] = [
    await createPerson(app.address, 'Ann Obi'),
    await createPerson(app.address, 'Bola Ade'),
  ];
  const buyer = await openMarket(bola, 'Individual / Client');
  await untilShown(buyer, 'No Market listings');
  const seller = await openMarket(ann, 'Tailor / Business', 360);
  await listGarment(seller, 'Agbada', '42,500');
  await picture(seller, 'own');

  const listing = buyer.getByRole('button', { name: /^Agbada/ });
  await listing.waitFor();
  await picture(buyer, 'browse');
  await buyer.getByPlaceholder('Search garment, fabric or T/B').fill('moonlight xl');
  await listing.tap();
  await untilShown(buyer, 'Bargainable · Bargain enabled');
  await untilShown(buyer, '₦42,500');
  assert.equal(await buyer.getByText('30,000').count(), 0);
  await picture(buyer, 'listing');
});
