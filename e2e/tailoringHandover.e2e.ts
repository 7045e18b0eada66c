import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { createHostedClient } from '../backend/testing/server';
import { startApp } from './app';
import {
  createPerson,
  openPhone,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
} from './phone';

const app = startApp();
const picture = picturesOf('tailoring-handover');

const openTab = (phone: Page, name: string) => phone.getByRole('tab', { name, exact: true }).tap();
const see = (phone: Page, text: string | RegExp) =>
  phone.getByText(text).filter({ visible: true }).first().waitFor();

/** A finished order that the client has paid for. */
async function makeOrder(tailor: SeededPerson, client: SeededPerson): Promise<void> {
  process.env.TEST_SERVER_ADDRESS = app.address;
  const [business, buyer] = [createHostedClient(tailor.token), createHostedClient(client.token)];
  const sides = { business_uid: tailor.id, tailor_uid: tailor.id, client_uid: client.id };
  const profile = { owner_uid: tailor.id, stable_shop_id: 'SHOP-BAL-1001' };
  await business
    .from('brovik_business_profiles')
    .insert({ ...profile, business_name: 'Balogun & Sons Bespoke' })
    .throwOnError();
  await buyer
    .from('brovik_business_handshakes')
    .insert({ id: 'BHI-1', ...sides, status: 'pending_business_acceptance' })
    .throwOnError();
  const order = { id: 'BM-1', serial_no: 'BM-481206', title: 'Ivory Agbada', status: 'ready' };
  const price = { subtotal: 45_000, fabric_cost: 38_000, fabric_source: 'tailor', apply_vat: true };
  const shown = { client_name: client.name, delivery_method: 'pickup', total_amount: 89_385 };
  const handover = { handover_status: 'ready', transaction_origin: 'orvanta_client' };
  await business
    .from('brovik_orders')
    .insert({ ...order, ...sides, ...price, ...shown, ...handover, created_at_ms: Date.now() })
    .throwOnError();
  await business
    .from('brovik_invoices')
    .insert({ id: 'PI-1', order_id: 'BM-1', serial_no: 'PI-0418', tailor_uid: tailor.id })
    .throwOnError();
  const { data } = await business
    .rpc('cofra_upsert_brovik_receivable', {
      p_reference: 'VURE-PF-1',
      p_payload: { invoice_id: 'PI-1', order_id: 'BM-1', proforma_no: 'PI-0418' },
    })
    .throwOnError();
  const sent = { status: 'sent_awaiting_payment' };
  await business.from('cofra_receivables').update(sent).eq('id', data.id).throwOnError();
  await runDevActionAt(app.address, 'wallet/deposit', client.id, '100000');
  await buyer.rpc('cofra_set_pin', { p_pin: '1234' }).throwOnError();
  const bill = { p_reference: data.cofra_reference, p_amount: 89_385_00 };
  await buyer.rpc('cofra_confirm_pin', { p_pin: '1234', ...bill }).throwOnError();
  const payment = { p_client_uid: client.id, p_cofra_reference: data.cofra_reference };
  await buyer.rpc('cofra_pay_brovik_receivable', payment).throwOnError();
}

/** Stands in for the phone's camera. */
async function film(phone: Page, button: string): Promise<void> {
  const camera = phone.waitForEvent('filechooser');
  await press(phone, button);
  const taken = { name: 'film.mp4', mimeType: 'video/mp4', buffer: Buffer.from('A film') };
  await (await camera).setFiles(taken);
}

async function openManager(person: SeededPerson, side: string, width?: number): Promise<Page> {
  const phone = await openPhone(app, { person, width });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, side);
  return phone;
}

async function openMyOrder(phone: Page): Promise<void> {
  await openTab(phone, 'My Orders');
  await openTab(phone, 'Accepted Orders (AO)');
  await press(phone, /^Ivory Agbada/);
}

test('an order is packed, sent, opened and paid for, and a problem ends with a return', async () => {
  const tunde = await createPerson(app.address, 'Tunde Balogun');
  const ada = await createPerson(app.address, 'Ada Obi');
  await makeOrder(tunde, ada);
  const tailor = await openManager(tunde, 'Tailor / Business', 360);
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

  const client = await openManager(ada, 'Individual / Client');
  await openMyOrder(client);
  await press(client, 'Receive Order');
  await picture(client, 'receive');
  await client.context().route('**/brovik-evidence/**', (route) => route.abort());
  await film(client, 'Record Opening / Receipt Video');
  await see(client, /The captured video is retained locally/);
  await press(client, 'OK');
  await client.context().unroute('**/brovik-evidence/**');
  await picture(client, 'retry');
  await press(client, 'Retry Retained Video Upload');
  await see(client, 'Opening Evidence Uploaded');
  await press(client, 'OK');
  await press(client, 'Confirm Receipt');
  await see(client, 'Receipt Confirmed');
  await press(client, 'OK');
  await see(client, /Problem reporting eligible · 2 days 24h/);
  await picture(client, 'received');
  await client.getByRole('radio', { name: 'Overall: 4 of 5' }).tap();
  await client.getByLabel('Feedback (optional)').fill('Fine seams.');
  await picture(client, 'rating');
  await press(client, 'Submit Verified Rating');
  await see(client, 'Rating Submitted');
  await press(client, 'OK');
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
  await (await photos).setFiles('assets/icon.png');
  await see(client, 'icon.png');
  await openTab(tailor, 'Home');
  await openTab(tailor, 'Orders');
  await press(tailor, /^Ivory Agbada/);
  await press(tailor, 'Open Tovrin Case');
  await see(tailor, 'The sleeves are too long.');
  await tailor.getByLabel('Message').fill('Send it back, and I shorten them.');
  await press(tailor, 'Send');
  await see(client, 'Send it back, and I shorten them.');
  await client.getByText('Send it back, and I shorten them.').scrollIntoViewIfNeeded();
  await picture(client, 'case');
  await press(client, 'Back');
  const shown = tailor.getByRole('dialog', { name: 'Tovrin Case' });
  await shown.getByRole('button', { name: 'Back' }).tap();

  const [report] = await (await fetch(`${new URL(app.address).origin}/dev/tailoring-cases`)).json();
  await runDevActionAt(app.address, 'tailoring-cases/approveReturn', report.key);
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
  await press(tailor, /^Ivory Agbada/);
  await film(tailor, 'Record Return-Opening Video');
  await see(tailor, 'Return Evidence Complete');
  await press(tailor, 'OK');
  await tailor.getByLabel('Packaging condition').fill('Good');
  await tailor.getByLabel('Item condition').fill('As it was sent');
  await tailor.getByRole('radio', { name: 'Alteration' }).tap();
  await picture(tailor, 'inspection');
  await press(tailor, 'Submit Inspection');
  await see(tailor, 'Inspection result recorded in the governed case.');
});
