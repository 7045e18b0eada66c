/*
 * Plays a whole bargain between a tailor and a client on two phones of one running app, from the
 * client's first pictures to the tailor's order form. The helpers act for the client, and their
 * order matters: the look from `tryOn` leads to the choice of a tailor, `chooseTailor` picks the
 * business, and `sendRequest` finishes the form for it. Then the test switches between the phones,
 * where a wait on one screen shows that the other side's step arrived.
 */
import { test } from 'node:test';
import type { Locator, Page } from 'playwright-core';

import { startApp } from './app';
import { createPerson, openTab, picturesOf, press, see, untilFilled } from './phone';
import { openBusiness, openWorkspace } from './tailors';

const app = startApp();
const picture = picturesOf('tailoring-requests');

/**
 * The business must already be saved under this name, so the test opens the tailor's phone first.
 * The name goes into the pattern unescaped and must hold no characters special to regular
 * expressions.
 */
async function chooseTailor(phone: Page, business: string): Promise<void> {
  await openTab(phone, 'Find Tailor');
  await openTab(phone, 'Handshakes');
  await phone.getByLabel(/^Enter tailor ID/).fill(business);
  await press(phone, 'Search Businesses');
  await phone.getByRole('button', { name: new RegExp(`^${business}`) }).tap();
}

async function enterMeasurement(phone: Page): Promise<void> {
  await openTab(phone, 'Measurement');
  await phone
    .getByLabel(/^Chest/)
    .first()
    .fill('104');
}

/**
 * `evaluate` waits for the promise of `decode`, so this ends when the pixels are ready and fails
 * for a broken image.
 */
const untilDrawn = (image: Locator) =>
  image.evaluate((element: HTMLImageElement) => element.decode());

/** A small picture of one colour. */
const photo = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8Dwn4EIAAAqBQH/0nbb1AAAAABJRU5ErkJggg==',
    'base64',
  ),
});

async function pick(phone: Page, button: string | RegExp, ...names: string[]): Promise<void> {
  // The wait has to start before the press, or the chooser could open with nobody listening.
  // Awaiting it right here would hang, since nothing has been pressed yet.
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, button);
  await (await choosing).setFiles(names.map(photo));
}

/** Makes a look, keeps it, and takes it to the choice of a tailor. */
async function tryOn(phone: Page): Promise<void> {
  await openTab(phone, 'Home');
  await press(phone, /^AI Fashion TryOn/);
  // Pressed with nothing added, to see the refusal. The same button works further down, once there
  // is a photo and a text.
  await press(phone, 'Create My Outfit');
  await see(phone, 'Add body, fabric, or design image first');
  await pick(phone, /^Your Photo/, 'bola.png');
  await phone.getByRole('button', { name: 'Your Photo. Tap to replace' }).waitFor();
  await phone.getByLabel('Your outfit').fill('Long sleeve senator');
  await press(phone, 'Create My Outfit');
  await see(phone, 'TRYON render ready. You can save it to My Designs.');
  await see(phone, /^Cofra funding required: NGN 500/);
  await picture(phone, 'look');
  await press(phone, 'Save Look');
  await see(phone, 'Saved fashion render');
  await press(phone, 'Send This Look To Tailor');
}

async function sendRequest(phone: Page): Promise<void> {
  await openTab(phone, 'Request');
  await picture(phone, 'form');
  const search = phone.getByPlaceholder('Search garment, country, region or style');
  await search.fill('Owambe kaftan');
  // This garment names the order in the client's list later, while the tailor reads the outfit
  // text from `tryOn`, so both texts must come through.
  await press(phone, 'Use “Owambe kaftan” as my garment');
  await openTab(phone, 'Tailor Source');
  await pick(phone, 'Add fabric photo', 'fabric.png');
  await pick(phone, 'Add Image', 'neck.png', 'sleeve.png');
  await phone.getByLabel('Additional Notes').fill('Gold thread at the neck, please');
  await picture(phone, 'form-end');
  // The label carries the business picked in `chooseTailor`, so this press fails if that choice
  // got lost on the way through the form.
  await press(phone, 'Send Request to Ace Fashion House');
  await see(phone, 'Your request has been sent to Ace Fashion House successfully.');
  await picture(phone, 'sent');
  await press(phone, 'OK');
}

test('a request with pictures is bargained for, and its order has the agreed amounts', async () => {
  const [ann, bola] = [
    await createPerson(app.address, 'Ann Obi'),
    await createPerson(app.address, 'Bola Ade'),
  ];
  const tailor = await openBusiness(app, ann, 'Ace Fashion House', { width: 360 });
  const client = await openWorkspace(app, bola, 'Individual / Client');
  await enterMeasurement(client);
  await tryOn(client);
  await chooseTailor(client, 'Ace Fashion House');
  await sendRequest(client);

  await openTab(tailor, 'Orders');
  await tailor.getByRole('tab', { name: /^Incoming Orders/ }).tap();
  await picture(tailor, 'incoming');
  await press(tailor, /^Bola Ade/);
  await see(tailor, /TAMSEL2M design request: Long sleeve senator/);
  // The look, the photo and two more.
  await tailor.getByLabel('Style image 4').waitFor();
  await untilDrawn(tailor.getByLabel('Style image 1').locator('img'));
  await picture(tailor, 'details');
  await tailor.getByLabel('Labour Price').fill('60000');
  // A thousands separator is accepted: 60000 and `36,000` make the ₦96,000 that the client sees
  // below.
  await tailor.getByLabel('Tailor-Sourced Fabric Cost').fill('36,000');
  // `7,5` must be refused rather than read as 75. The two prices stay in the form, since the
  // percentage alone is filled in again.
  await tailor.getByLabel('Labour Withdrawal %').fill('7,5');
  await press(tailor, 'Send Proposal to Client');
  await see(tailor, 'Labour withdrawal percentage must be between 0 and 100.');
  await press(tailor, 'OK');
  await tailor.getByLabel('Labour Withdrawal %').fill('40');
  await press(tailor, 'Send Proposal to Client');
  await see(tailor, 'Pricing and withdrawal terms were sent to the client.');
  await press(tailor, 'OK');
  await picture(tailor, 'proposed');

  await openTab(client, 'My Orders');
  await press(client, /^Owambe kaftan Request/);
  await see(client, '₦96,000');
  await picture(client, 'terms');
  await press(client, 'Counter Offer');
  await client.getByLabel('Labour Price').fill('45000');
  await picture(client, 'counter');
  await press(client, 'Send Counter Offer');
  await see(client, 'The tailor has been notified of your revised terms.');
  await press(client, 'OK');

  // Changed terms can only be sent.
  await tailor.getByRole('button', { name: 'Accept Counter' }).waitFor();
  await picture(tailor, 'countered');
  await tailor.getByLabel('Labour Price').fill('50000');
  // Waiting for `detached` passes at once if the button was never there, so its presence is
  // awaited before the price changes from the offered 45000.
  await tailor.getByRole('button', { name: 'Accept Counter' }).waitFor({ state: 'detached' });
  await press(tailor, 'Counter Offer');
  await see(tailor, 'Pricing and withdrawal terms were sent to the client.');
  await press(tailor, 'OK');

  // Round 1 was the tailor's proposal, round 2 the client's 45000 and round 3 the tailor's 50000.
  // Nothing is pressed on the client's phone in between, so the terms must appear on the open
  // screen.
  await see(client, 'JOB TERMS · ROUND 3');
  await press(client, 'Approve Terms');
  await see(client, 'The tailor has been notified.');
  await press(client, 'OK');
  await picture(client, 'approved');

  await press(tailor, 'Accept Job');
  await see(tailor, 'Save Order');
  // The total is the labour price of the last round, not 60000 or 45000. The fabric cost still
  // comes from the first proposal, as nobody changed it.
  await untilFilled(tailor.getByLabel('Agreed Total'), '50,000');
  await untilFilled(tailor.getByLabel('Fabric Cost'), '36,000');
  // The client's garment stays in the form.
  await untilFilled(tailor.getByPlaceholder('Search garment'), 'Owambe kaftan');
  await tailor.getByRole('button', { name: 'Clear search' }).waitFor({ state: 'detached' });
  await picture(tailor, 'order-form');
});
