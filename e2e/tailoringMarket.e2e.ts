/*
 * Drives three phones through one sale on the garment market, in a real browser against a running
 * app. The seller's phone lists a garment, two buyers bargain for it side by side, and the first
 * to pay gets it. The helpers handle one phone each and leave it where the next step can go on, so
 * the test itself decides who acts when. Both sides of a bargain live on the same server, which
 * makes the order of the steps matter: a proposal has to be sent before it can be countered,
 * accepted or paid.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import {
  createPerson,
  openTab,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
  see,
} from './phone';
import { openWorkspace, photoOf, type Side } from './tailors';

const app = startApp();
const picture = picturesOf('tailoring-market');

async function openMarket(person: SeededPerson, side: Side, width?: number): Promise<Page> {
  // So that the wallet leads back here.
  const entries = { 'browser.feature.brovikmanager': 'yes' };
  const phone = await openWorkspace(app, person, side, { width, entries });
  await openTab(phone, 'Market');
  return phone;
}

/** Goes through the seven steps of the form. */
async function listGarment(phone: Page, garment: string, price: string): Promise<void> {
  // Expects the phone on the Market tab and ends there with the last alert closed. Each "Next"
  // button names the step it leads to, so pressing it also checks the order of the steps.
  await press(phone, 'List Garment');
  await phone.getByLabel('Search garments...').fill(garment);
  // Its other names follow.
  await phone.getByRole('radio', { name: garment }).first().tap();
  await picture(phone, 'garment');
  await press(phone, 'Next: Size →');
  // Both steps offer radio buttons, so the garment search has to be gone before a size is picked.
  await phone.getByLabel('Search garments...').waitFor({ state: 'detached' });
  await phone.getByRole('radio', { name: 'XL', exact: true }).tap();
  await phone.getByLabel('Fit note (optional)').fill('loose fit');
  await picture(phone, 'size');
  await press(phone, 'Next: Fabric →');
  await phone.getByLabel('Search fabrics...').fill('Moonlight Aso-oke');
  // The fabric isn't taken from the list but added as a custom one. The buyer later finds the
  // listing by it.
  await press(phone, 'Add “Moonlight Aso-oke” as custom fabric');
  await picture(phone, 'fabric');
  await press(phone, 'Next: Details →');
  await phone.getByLabel('Description *').fill('Worn once for a photograph.');
  await picture(phone, 'details');
  await press(phone, 'Next: Price →');
  await phone.getByLabel('ASKING PRICE').fill(price);
  // The minimum is for the seller alone. The test checks later that the buyer's page doesn't show
  // it as "30,000".
  await phone.getByLabel('MINIMUM ACCEPTABLE PRICE').fill('30000');
  await picture(phone, 'price');
  await press(phone, 'Next: Media →');
  // The wait has to start before the press: a file chooser that opens before anybody listens is
  // missed, and the test would hang until its timeout.
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, 'Add Photo');
  await (await choosing).setFiles([await photoOf(phone, '#2B3D84')]);
  // The button to remove the photo appears once the photo is in the form. Going on earlier could
  // leave the listing without it.
  await phone.getByRole('button', { name: 'Remove Photo 1' }).waitFor();
  await picture(phone, 'media');
  await press(phone, 'Next: Review →');
  await picture(phone, 'review');
  await press(phone, 'Publish Listing');
  await see(phone, `${garment} is live in Market.`);
  await press(phone, 'OK');
}

/** Waits until the alert says so, and closes it. */
async function readAlert(phone: Page, text: string): Promise<void> {
  await see(phone, text);
  await press(phone, 'OK');
}

/** Stands in for the phone's camera. */
async function film(phone: Page, button: string): Promise<void> {
  const camera = phone.waitForEvent('filechooser');
  await press(phone, button);
  // The content is six bytes of text. Just the name and the MIME type make it a video, so nothing
  // here may depend on playing it.
  const taken = { name: 'film.mp4', mimeType: 'video/mp4', buffer: Buffer.from('A film') };
  await (await camera).setFiles(taken);
}

/** The business agrees to what the buyer wants, and sends the invoice. */
async function sell(seller: Page, accept: string): Promise<void> {
  // Expects the seller inside the bargain. The button's name is passed in because it differs: a
  // counter from the buyer is accepted with "Accept Market Counter", a proposal the buyer approved
  // with "Accept Bargain". The last "Back" leaves the invoice, so that the tabs can be used again.
  await press(seller, accept);
  await readAlert(seller, 'Market Agreement Locked');
  await press(seller, 'Send to Client');
  await readAlert(seller, 'PI Sent');
  await press(seller, 'Back');
}

test('a garment that one phone lists is found, bargained for and bought by another', async () => {
  const [ann, bola, chidi] = [
    await createPerson(app.address, 'Ann Obi'),
    await createPerson(app.address, 'Bola Ade'),
    await createPerson(app.address, 'Chidi Eze'),
  ];
  // Just the first buyer gets money, as the second one never comes to pay. 100,000 covers the
  // 47,060 due below.
  await runDevActionAt(app.address, 'wallet/deposit', bola.id, '100000');
  const buyer = await openMarket(bola, 'Individual / Client');
  // The buyer's phone is open before anything is listed. The listing has to turn up there later
  // without a reload.
  await see(buyer, 'No Market listings');
  const seller = await openMarket(ann, 'Tailor / Business', 360);
  await listGarment(seller, 'Agbada', '42,500');
  await picture(seller, 'own');

  const listing = buyer.getByRole('button', { name: /^Agbada/ });
  await listing.waitFor();
  await picture(buyer, 'browse');
  // Matches the listing by its custom fabric and its size, in lower case. The garment's name isn't
  // part of the search.
  await buyer.getByPlaceholder('Search garment, fabric or T/B').fill('moonlight xl');
  await listing.tap();
  await see(buyer, 'Bargainable · Bargain enabled');
  await see(buyer, '₦42,500');
  // count() doesn't wait, so it comes after the asking price is seen. On a page still loading it
  // would be 0 for the wrong reason.
  assert.equal(await buyer.getByText('30,000').count(), 0);
  await picture(buyer, 'listing');

  const other = await openMarket(chidi, 'Individual / Client', 360);
  await press(other, /^Agbada/);
  await openTab(buyer, 'Delivery');
  // Only this buyer gives an address, and only this bargain gets a delivery fee from the seller
  // below.
  await buyer.getByLabel(/^Delivery address/).fill('14 Herbert Macaulay Way, Yaba');
  await picture(buyer, 'delivery');
  // Both buyers show interest before either bargain is settled, so the seller has two open
  // requests for one garment.
  for (const phone of [buyer, other]) {
    await press(phone, 'Start Bargain / Indicate Interest');
    await readAlert(phone, 'Interest Sent');
    await openTab(phone, 'My Orders');
  }

  await press(seller, /Bola Ade/);
  await seller.getByLabel('Delivery Fee').fill('2,000');
  await picture(seller, 'request');
  await press(seller, 'Send Market Proposal');
  await readAlert(seller, 'Market Proposal Sent');
  await press(buyer, /^Agbada/);
  await picture(buyer, 'bargain');
  await press(buyer, 'Counter Price');
  // 40,000 lies between the hidden minimum of 30,000 and the asking price of 42,500.
  await buyer.getByLabel('Garment Price').fill('40,000');
  await press(buyer, 'Send Market Counter');
  await readAlert(buyer, 'Market Counter Sent');
  await sell(seller, 'Accept Market Counter');

  await openTab(seller, 'Market');
  // The second bargain is agreed on while the first is locked but unpaid. An agreement alone
  // doesn't take the garment off the market.
  await press(seller, /Chidi Eze/);
  await press(seller, 'Send Market Proposal');
  await readAlert(seller, 'Market Proposal Sent');
  await press(other, /^Agbada/);
  await press(other, 'Accept Bargain');
  await readAlert(other, 'Market Terms Approved');
  await sell(seller, 'Accept Bargain');

  await openTab(buyer, 'Market');
  await press(buyer, /AWAITING PAYMENT/);
  await picture(buyer, 'purchase');
  await press(buyer, 'View Payment Request');
  await press(buyer, 'Pay in Full / Open Cofra');
  // The agreed 40,000 and the delivery fee of 2,000 make 42,000; the other 5,060 are charges on
  // top.
  await press(buyer, 'Pay ₦47,060');
  await buyer.getByLabel('New PIN').fill('1234');
  await buyer.getByLabel('Repeat the PIN').fill('1234');
  // The wallet has no PIN yet, so it is chosen during the payment. The button that confirms it has
  // the same name as the one pressed before, hence last().
  await buyer.getByRole('button', { name: 'Pay ₦47,060' }).last().tap();
  await see(buyer, 'PAID · FUNDS GOVERNED');

  await openTab(other, 'Market');
  await press(other, /SOLD OUT/);
  // The payment has decided it: the other buyer's locked agreement ends as sold out, and the
  // invoice already sent is cancelled.
  await see(other, 'This garment has been sold to somebody else.');
  await picture(other, 'sold-out');
  await openTab(other, 'IC');
  await see(other, 'PAYMENT · CANCELLED');

  await openTab(seller, 'Market');
  // The packaging video comes before "Mark Packaged", as the opening video comes before "Confirm
  // Receipt" on the buyer's side.
  await film(seller, 'Record Packaging Video');
  await readAlert(seller, 'Packaging Evidence Complete');
  await press(seller, 'Mark Packaged');
  await picture(seller, 'packaged');
  await press(seller, 'Mark In Transit');
  await see(seller, /^Waiting for buyer/);

  await openTab(buyer, 'My Orders');
  await openTab(buyer, 'Accepted Orders (AO)');
  await see(buyer, 'In Transit');
  await picture(buyer, 'order');
  await press(buyer, /^Agbada/);
  await press(buyer, 'Package Received');
  await film(buyer, 'Record Opening Video');
  await readAlert(buyer, 'Opening Evidence Uploaded');
  await press(buyer, 'Confirm Receipt');
  await readAlert(buyer, 'Receipt Confirmed');
  await see(buyer, 'DELIVERED');
  await picture(buyer, 'received');
  // The rating is given after the order shows as delivered, since it counts as a verified one.
  await buyer.getByRole('radio', { name: 'Overall: 5 of 5' }).tap();
  await press(buyer, 'Submit Verified Rating');
  await readAlert(buyer, 'Rating Submitted');
});
