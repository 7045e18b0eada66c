/*
 * Brings people to the tailoring workspace and prepares what the tests about tailors need.
 * `openBusiness` builds on `openWorkspace` and `saveBusiness`, which work through the screens as a
 * person would. `sendInvoice` goes past the screens and writes to the server with the tokens of
 * both sides, for tests that begin with an unpaid invoice.
 */
import type { Page } from 'playwright-core';

import { createHostedClient } from '../backend/testing/server';
import { type App, openPhone, openTab, type PhoneOptions, press, type SeededPerson } from './phone';

/**
 * These are the labels of the buttons that `openWorkspace` presses, so they must match the screen
 * letter for letter.
 */
export type Side = 'Tailor / Business' | 'Individual / Client';

/** Opens the tailoring workspace on a phone of the person. */
export async function openWorkspace(
  app: App,
  person: SeededPerson,
  side: Side,
  options?: PhoneOptions,
): Promise<Page> {
  // `person` comes last and wins over one given in `options`.
  const phone = await openPhone(app, { ...options, person });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, side);
  return phone;
}

export async function saveBusiness(phone: Page, name: string): Promise<void> {
  await openTab(phone, 'Settings');
  await phone.getByText('Business Profile').tap();
  await phone.getByLabel('Business Name').fill(name);
  await press(phone, 'Save Settings');
  // Waiting for the confirmation means that the name is saved when this returns, and another phone
  // can search for it.
  await phone.getByText('Business profile updated successfully.').waitFor();
  await press(phone, 'OK');
}

/** The same for a tailor whose business is to be found by this name. */
export async function openBusiness(
  app: App,
  person: SeededPerson,
  name: string,
  options?: PhoneOptions,
): Promise<Page> {
  const phone = await openWorkspace(app, person, 'Tailor / Business', options);
  await saveBusiness(phone, name);
  return phone;
}

/** A picture of one colour, drawn by the phone itself. */
export async function photoOf(phone: Page, colour: string) {
  // The function runs inside the page and can't see variables of the test, so the colour is handed
  // over as an argument. The picture comes back as text: the part of the data URL after its comma
  // is the base64 that becomes the buffer.
  const encoded = await phone.evaluate((fill) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 300, height: 400 });
    const pen = canvas.getContext('2d')!;
    pen.fillStyle = fill;
    pen.fillRect(0, 0, 300, 400);
    return canvas.toDataURL('image/png').split(',')[1]!;
  }, colour);
  return { name: 'garment.png', mimeType: 'image/png', buffer: Buffer.from(encoded, 'base64') };
}

/** A tailor takes an order, with these fields beside the usual ones, and sends the client its invoice. */
export async function sendInvoice(
  { address }: App,
  tailor: SeededPerson,
  client: SeededPerson,
  fields: object,
): Promise<{ reference: string; buyer: ReturnType<typeof createHostedClient> }> {
  process.env.TEST_SERVER_ADDRESS = address;
  // Each side writes with its own token: the tailor the profile, the order and the invoice, the
  // client the handshake.
  const [business, buyer] = [createHostedClient(tailor.token), createHostedClient(client.token)];
  const sides = { business_uid: tailor.id, tailor_uid: tailor.id, client_uid: client.id };
  const profile = { owner_uid: tailor.id, stable_shop_id: 'SHOP-BAL-1001' };
  await business
    .from('brovik_business_profiles')
    .insert({ ...profile, business_name: 'Balogun & Sons Bespoke' })
    .throwOnError();
  await buyer
    .from('brovik_business_handshakes')
    .insert({ id: 'HANDSHAKE-1', ...sides, status: 'pending_business_acceptance' })
    .throwOnError();
  // The ids here and above are fixed, so a second call on the same server would insert the same
  // ones again.
  const job = { id: 'BM-1', serial_no: 'BM-481206', title: 'Ivory Agbada', status: 'pending' };
  // The two amounts come to 83,000. The wallet test has ₦89,385 to pay, so the invoice holds more
  // than their sum.
  const price = { subtotal: 45_000, fabric_cost: 38_000, fabric_source: 'tailor', apply_vat: true };
  // `fields` is spread last and replaces a usual value of the same name, for instance `status`.
  await business
    .from('brovik_orders')
    .insert({ ...job, ...sides, ...price, transaction_origin: 'orvanta_client', ...fields })
    .throwOnError();
  const { data: invoice } = await business
    .rpc('brovik_send_invoice', { p_order_id: job.id, p_client_uid: null })
    .throwOnError();
  return { reference: invoice.metadata.cofraReference, buyer };
}
