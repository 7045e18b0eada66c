/*
 * Follows the money of one tailoring order from the invoice to a refund, on the phones of the
 * tailor and the client and on the office's page. The order is written straight into the database,
 * with amounts that the later steps expect to the naira. The client then pays from the wallet, the
 * tailor asks for a part of the funds, and the office gives the price back. Several pages stay
 * open throughout, because they have to show what another side did without being reloaded.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { createHostedClient } from '../backend/testing/server';
import { startApp } from './app';
import { createContacts, openChat, openPhoneWithContacts } from './chats';
import {
  openSection,
  openTab,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
  see,
} from './phone';

const app = startApp();
const picture = picturesOf('tailoring-money');
const openFeature = (phone: Page) => phone.goto(`${app.address}/features/brovik-manager/`);

/**
 * The work costs 45,000 and the fabric 38,000, which makes 83,000. On top come 7.5 % VAT on the
 * work (3,375), a service charge of 5 % on the work (2,250) and 2 % on the fabric (760). 83,000 +
 * 3,375 + 2,250 + 760 = 89,385, the balance. Whoever changes one amount has to change the others
 * and the sums in the test.
 */
const price = {
  ...{ fabric_cost: 38_000, subtotal: 45_000, vat_pct: 7.5, vat_amount: 3375, currency: 'NGN' },
  ...{ orvanta_service_charge_pct: 5, orvanta_service_charge_amount: 2250, fgc_percent: 2 },
  ...{ fgc_amount: 760, balance: 89_385, client_name: 'Ada Obi' },
};

/**
 * An order with its invoice, on terms that the client has approved: half of the work's price comes before
 * the handover, and all of the fabric's.
 */
async function takeOrder(tailor: SeededPerson, client: SeededPerson): Promise<void> {
  process.env.TEST_SERVER_ADDRESS = app.address;
  // Each side writes with its own token, so the server sees the proposal come from the tailor and
  // the approval from the client.
  const [business, buyer] = [createHostedClient(tailor.token), createHostedClient(client.token)];
  const profile = { owner_uid: tailor.id, stable_shop_id: 'SHOP-BAL-1001' };
  await business
    .from('brovik_business_profiles')
    .insert({ ...profile, business_name: 'Balogun & Sons Bespoke' })
    .throwOnError();
  const request = { id: 'REQ-1', sender_uid: client.id, receiver_uid: tailor.id };
  await buyer
    .from('brovik_job_requests')
    .insert({ ...request, title: 'Ivory Agbada', fabric_source: 'tailor' })
    .throwOnError();
  const terms = {
    ...{ proposal_version: 1, labour_amount: 45_000, fabric_cost: 38_000, total_amount: 83_000 },
    ...{ labour_withdrawal_percent: 50, fabric_withdrawal_percent: 100 },
  };
  // Both sides send the same terms and differ in the status alone. The query is sent when the
  // caller awaits it.
  const write = (from: typeof business, negotiation_status: string) =>
    from
      .from('brovik_job_requests')
      .update({ ...terms, negotiation_status })
      .eq('id', 'REQ-1')
      .throwOnError();
  // The tailor proposes before the client approves. The invoice's order is added after both, as it
  // refers to the request.
  await write(business, 'tailor_proposed');
  await write(buyer, 'client_approved');
  const sides = { business_uid: tailor.id, tailor_uid: tailor.id, client_uid: client.id };
  const job = { id: 'BM-1', serial_no: 'BM-481206', title: 'Ivory Agbada', status: 'pending' };
  const origin = { job_request_id: 'REQ-1', fabric_source: 'tailor', apply_vat: true };
  // The order's total includes the charges, 89,385, while the total on the request is the bare
  // 83,000.
  await business
    .from('brovik_orders')
    .insert({ ...job, ...sides, ...price, ...origin, total_amount: 89_385 })
    .throwOnError();
}

test('an invoice goes into the chat, is paid in the wallet, and reaches the tailor’s funds and reports', async () => {
  const [tunde, ada] = await createContacts(app.address, 'Tunde Balogun', 'Ada Obi');
  await takeOrder(tunde, ada);
  await runDevActionAt(app.address, 'wallet/deposit', ada.id, '100000');
  const tailor = await openPhoneWithContacts(app, tunde, [ada], { width: 360 });
  const client = await openPhoneWithContacts(app, ada, [tunde], {
    entries: { 'browser.feature.brovikmanager': 'yes' },
  });

  await openFeature(tailor);
  await press(tailor, 'Tailor / Business');
  await openTab(tailor, 'Invoices');
  await see(tailor, 'Outstanding');
  await picture(tailor, 'invoices');
  // The invoice's number isn't part of the seeded data, so it is matched by its form.
  await press(tailor, /^PI-\d{8}-\d{4}/);
  await picture(tailor, 'preview');
  await press(tailor, 'Send to Client');
  await see(tailor, 'PI Sent');
  await picture(tailor, 'sent');
  await press(tailor, 'OK');

  // The wallet that stays open in Settings leaves the invoice to the one that shows.
  await openSection(client, 'Cofra');
  await see(client, 'Balance');
  await openTab(client, 'Dashboard');
  await openChat(client, 'Tunde Balogun');
  await see(client, /sent you Proforma Invoice PI-\d{8}-\d{4}/);
  await picture(client, 'chat');
  await press(client, 'View Invoice');
  // Waiting for the amount shows that the chat leads to the right invoice. It isn't paid here:
  // "Back" has to return to the chat, and the payment is made by the second way, through the
  // feature's own pages.
  await client.getByRole('button', { name: 'Pay ₦89,385' }).waitFor();
  await press(client, 'Back');
  await see(client, /sent you Proforma Invoice PI-\d{8}-\d{4}/);
  await openFeature(client);
  await press(client, 'Individual / Client');
  await openTab(client, 'IC');
  await press(client, /^PI-\d{8}-\d{4}/);
  await picture(client, 'proforma');
  await press(client, 'View Payment Request');
  await picture(client, 'request');
  await press(client, 'Pay / Open Cofra');
  await press(client, 'Pay ₦89,385');
  await client.getByLabel('New PIN').fill('1234');
  await client.getByLabel('Repeat the PIN').fill('1234');
  // Choosing the PIN brings a second button of this name, and the last one confirms.
  await client.getByRole('button', { name: 'Pay ₦89,385' }).last().tap();
  await see(client, 'PAID · FUNDS GOVERNED');
  await picture(client, 'paid');
  await press(client, 'Back');
  await openTab(client, 'Receipts');
  await see(client, '₦89,385');
  await picture(client, 'receipts');

  // The tailor's page still stands on the invoice it sent before the payment.
  await press(tailor, 'Back');
  await openTab(tailor, 'Home');
  await see(tailor, 'Cofra Payment Received');
  await picture(tailor, 'dashboard');
  await press(tailor, /^Action Center/);
  await picture(tailor, 'actions');
  await press(tailor, 'Open Funds');
  // The tailor's funds hold the price of work and fabric. The charges of 6,385 that the client
  // also paid aren't in them.
  await see(tailor, '₦83,000');
  await picture(tailor, 'funds');
  // Half of the work's price and all of the fabric's: 22,500 + 38,000 = 60,500.
  await see(tailor, 'Request ₦60,500 Withdrawal');
  await press(tailor, 'Open source Order →');
  await press(tailor, 'Request Governed Withdrawal');
  await see(tailor, 'Withdrawal request submitted');
  await press(tailor, 'OK');
  await see(tailor, 'WITHDRAWAL REQUEST · PENDING');
  await see(tailor, 'Requested ₦60,500 · Ridaviv Ozozaz PENDING');
  await picture(tailor, 'requested');
  await press(tailor, 'Back');
  await openTab(tailor, 'BI/Report');
  await tailor.getByRole('radio', { name: 'Financial' }).tap();
  // The report counts the whole invoice, unlike the funds.
  await see(tailor, '₦89,385');
  await picture(tailor, 'reports');

  // The office gives the price back. Both sides have a page open that says so by itself.
  await openTab(tailor, 'Funds');
  // A page of its own, outside the contexts of the two phones. It is used with click(), because
  // tap() needs a context with touch.
  const office = await app.browser.newPage();
  await office.goto(`${app.address}/dev`);
  // The whole 83,000 can be given back although a withdrawal of 60,500 is still pending.
  const giveBack = office.getByRole('button', { name: 'Give back ₦83,000' });
  // click() would scroll by itself, but the picture is taken before it and should show the button.
  await giveBack.scrollIntoViewIfNeeded();
  await picture(office, 'office');
  await giveBack.click();
  await see(tailor, 'Returned to client');
  await picture(tailor, 'returned');
  await press(tailor, 'Open source Order →');
  await see(tailor, 'REFUNDED');
  await picture(tailor, 'refundedOrder');
  await press(tailor, 'Back');
  await see(tailor, 'Refunded');
  await picture(tailor, 'refundedInList');
  // The client's page has stayed on the receipts since the payment, so the refund has to arrive
  // there by itself. The sign is a real minus, not a hyphen.
  await see(client, '−₦83,000');
  await picture(client, 'refundReceipt');
  await openTab(client, 'Cofra');
  await see(client, 'REFUNDED');
  await press(client, /REFUNDED/);
  await picture(client, 'refundedRequest');
  await press(client, 'Back');
  await openTab(client, 'My Orders');
  await client.getByText('Accepted Orders (AO)').tap();
  // The pattern is anchored and minds the case, so neither "REFUNDED" nor a longer sentence will
  // do.
  await see(client, /^Refunded$/);
  await picture(client, 'refundedInMyOrders');

  // The paid invoice is no longer open in the wallet, nor the wallet in the app.
  await client.goto(app.address);
  await openTab(client, 'Dashboard');
  await press(client, 'Open Cofra');
  // 100,000 − 89,385 + 83,000 = 93,615. The refund covers the price but not the charges.
  await see(client, '₦93,615');
});
