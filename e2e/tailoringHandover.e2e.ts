/*
 * Takes one paid order through packing, handover, receipt, rating, a reported problem, the return
 * and the end of the case, with tailor and client open side by side. makeOrder prepares the order
 * through server calls, so that the pages start with a finished and paid one. After that each step
 * needs the one before it: one side films or confirms, and the other then finds the next button.
 * film answers the file dialog that stands for the camera, and blocked uploads show that a
 * recording is kept until it can be sent.
 */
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
import { openWorkspace, sendInvoice } from './tailors';

const app = startApp();
const picture = picturesOf('tailoring-handover');

/** A finished order that the client has paid for. */
async function makeOrder(tailor: SeededPerson, client: SeededPerson): Promise<void> {
  // The buyer's connection returned here is used for the payment, as it is the client who pays.
  const { reference, buyer } = await sendInvoice(app, tailor, client, {
    ...{ status: 'ready', handover_status: 'ready', delivery_method: 'pickup' },
    ...{ client_name: client.name, total_amount: 89_385, created_at_ms: Date.now() },
  });
  // The money has to be in the wallet before the payment below.
  await runDevActionAt(app.address, 'wallet/deposit', client.id, '100000');
  await buyer.rpc('cofra_set_pin', { p_pin: '1234' }).throwOnError();
  // The bill counts in hundredths: 89_385_00 is 8,938,500, one hundred times the total of 89,385
  // above.
  const bill = { p_reference: reference, p_amount: 89_385_00 };
  // The PIN is confirmed for this reference and amount, before the payment that names the same
  // reference. throwOnError stops the test at the step that was refused, instead of later on a
  // page.
  await buyer.rpc('cofra_confirm_pin', { p_pin: '1234', ...bill }).throwOnError();
  const payment = { p_client_uid: client.id, p_cofra_reference: reference };
  await buyer.rpc('cofra_pay_brovik_receivable', payment).throwOnError();
}

/** Stands in for the phone's camera. */
async function film(phone: Page, button: string): Promise<void> {
  // Not awaited yet: the dialog opens only after the press, but the wait has to begin before it or
  // the event could be missed.
  const camera = phone.waitForEvent('filechooser');
  await press(phone, button);
  // The bytes are no real video. Only the name and the type say so, which is enough for the
  // upload.
  const taken = { name: 'film.mp4', mimeType: 'video/mp4', buffer: Buffer.from('A film') };
  await (await camera).setFiles(taken);
}

async function openMyOrder(phone: Page): Promise<void> {
  await openTab(phone, 'My Orders');
  await openTab(phone, 'Accepted Orders (AO)');
  await press(phone, /^Ivory Agbada/);
}

test('an order is packed, sent, opened and paid for, and a problem ends with a return', async () => {
  const tunde = await createPerson(app.address, 'Tunde Balogun');
  const ada = await createPerson(app.address, 'Ada Obi');
  // Made before either phone opens, so both find the order at their first look.
  await makeOrder(tunde, ada);
  const tailor = await openWorkspace(app, tunde, 'Tailor / Business', { width: 360 });
  await openTab(tailor, 'Orders');
  await press(tailor, /^Ivory Agbada/);
  await press(tailor, 'Prepare Handover');
  await tailor.getByRole('button', { name: 'Record Packaging Video' }).scrollIntoViewIfNeeded();
  await picture(tailor, 'prepared');
  await film(tailor, 'Record Packaging Video');
  await see(tailor, 'Packaging Evidence Complete');
  await press(tailor, 'OK');
  await press(tailor, 'Record Pickup Handover');
  await see(tailor, 'Pickup handover recorded');
  await picture(tailor, 'handed-over');

  const client = await openWorkspace(app, ada, 'Individual / Client');
  await openMyOrder(client);
  await press(client, 'Receive Order');
  await picture(client, 'receive');
  // Makes the upload fail after filming, so the video has to stay on the phone.
  await client.context().route('**/brovik-evidence/**', (route) => route.abort());
  await film(client, 'Record Opening / Receipt Video');
  await see(client, /The captured video is retained locally/);
  await press(client, 'OK');
  // Lifted before the retry, which sends the kept video without opening the camera again.
  await client.context().unroute('**/brovik-evidence/**');
  await picture(client, 'retry');
  await press(client, 'Retry Retained Video Upload');
  await see(client, 'Opening Evidence Uploaded');
  await press(client, 'OK');
  await press(client, 'Confirm Receipt');
  await see(client, 'Receipt Confirmed');
  await press(client, 'OK');
  // Read right after the receipt, so the whole period of 3 days is still left.
  await see(client, /Problem reporting eligible · 3 days remaining/);
  await picture(client, 'received');
  await client.getByRole('radio', { name: 'Overall: 4 of 5' }).tap();
  await client.getByLabel('Feedback (optional)').fill('Fine seams.');
  await picture(client, 'rating');
  await press(client, 'Submit Verified Rating');
  await see(client, 'Rating Submitted');
  await press(client, 'OK');
  // The rating has to show on the order itself, not just in the message that it was sent.
  await see(client, '“Fine seams.”');

  await press(client, 'Report a Problem');
  await client.getByRole('radio', { name: 'Fit problem' }).tap();
  await client.getByLabel('Describe the problem').fill('The sleeves are too long.');
  await client.getByRole('radio', { name: 'Alteration' }).tap();
  await picture(client, 'report');
  await press(client, 'Create Tovrin Case');
  await see(client, 'Tovrin Case Created');
  await press(client, 'OK');
  await see(client, 'The sleeves are too long.');
  const photos = client.waitForEvent('filechooser');
  await press(client, 'Add a photo or video');
  // A picture from the project, found from the folder in which the tests are started.
  await (await photos).setFiles('assets/icon.png');
  await see(client, 'icon.png');
  // Blocks the case's own store of media, so that the voice note fails while the case stays open.
  await client.context().route('**/brovik-case-media/**', (route) => route.abort());
  await press(client, 'Record a voice note');
  await press(client, 'Send the voice note');
  await see(client, 'Your voice note has not been sent.');
  await picture(client, 'voice-note');
  await client.context().unroute('**/brovik-case-media/**');
  await press(client, 'Send Again');
  // The whole text has to be 'Voice note'. Otherwise the message that it has not been sent could
  // be mistaken for it.
  await see(client, /^Voice note$/);
  // The tailor's orders were opened before the rating. Leaving the tab and coming back shows them
  // anew.
  await openTab(tailor, 'Home');
  await openTab(tailor, 'Orders');
  await see(tailor, '“Fine seams.”');
  await press(tailor, 'Open Tovrin Case');
  await see(tailor, 'The sleeves are too long.');
  await tailor.getByRole('textbox', { name: 'Message' }).fill('Send it back, and I shorten them.');
  await press(tailor, 'Send');
  // The client still has the case open, so the tailor's message has to arrive without a reload.
  await see(client, 'Send it back, and I shorten them.');
  await client.getByText('Send it back, and I shorten them.').scrollIntoViewIfNeeded();
  await picture(client, 'case');
  await press(client, 'Back');
  // Limits the search to the dialog, as the page behind it may have a Back button of its own.
  const shown = tailor.getByRole('dialog', { name: 'Tovrin Case' });
  await shown.getByRole('button', { name: 'Back' }).tap();

  // The case was made through the pages, so its key is looked up. This app has just one case, so
  // the first entry is the right one.
  const [report] = await (await fetch(`${new URL(app.address).origin}/dev/tailoring-cases`)).json();
  await runDevActionAt(app.address, 'tailoring-cases/approveReturn', report.key);
  // Leaving the tab and returning lets the client's order show that the return was approved.
  await openTab(client, 'Find Tailor');
  await openTab(client, 'My Orders');
  await film(client, 'Record Return-Packaging Video');
  await see(client, 'Return Evidence Complete');
  await press(client, 'OK');
  await press(client, 'Handover / Dispatch Return');
  await see(client, 'Return Dispatched');
  await press(client, 'OK');
  await picture(client, 'returning');

  await openTab(tailor, 'Home');
  await openTab(tailor, 'Orders');
  // The tailor films the opening before the inspection, as the client did before confirming the
  // receipt.
  await film(tailor, 'Record Return-Opening Video');
  await see(tailor, 'Return Evidence Complete');
  await press(tailor, 'OK');
  await tailor.getByLabel('Packaging condition').fill('Good');
  await tailor.getByLabel('Item condition').fill('As it was sent');
  // The tailor's own decision. The client reads it in the case below as 'Decision: alteration'.
  await tailor.getByRole('radio', { name: 'Alteration' }).tap();
  await picture(tailor, 'inspection');
  await press(tailor, 'Submit Inspection');
  await see(tailor, 'Inspection result recorded in the governed case.');
  await press(client, 'Open Tovrin Case');
  await see(client, /inspected. Decision: alteration/);

  // Ended while the client has it open, so the notice must appear by itself.
  await runDevActionAt(app.address, 'tailoring-cases/resolve', report.key);
  await see(client, 'This case has ended.');
  await press(client, 'Back');
  // An ended case moves behind a button of its own, but what was written in it must remain
  // readable.
  await press(client, /^Read ended case/);
  await see(client, 'The sleeves are too long.');
  await picture(client, 'ended');
});
