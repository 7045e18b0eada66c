import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { createHostedClient } from '../backend/testing/server';
import { startApp } from './app';
import {
  createPerson,
  openPhone,
  openSection,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
} from './phone';

const app = startApp();
const picture = picturesOf('wallet');
const see = (phone: Page, text: string | RegExp) =>
  phone.getByText(text).filter({ visible: true }).first().waitFor();

/** A tailor sends the client an invoice. Returns its reference. */
async function sendInvoice(tailor: SeededPerson, client: SeededPerson): Promise<string> {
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
  const order = { id: 'BM-1', serial_no: 'BM-481206', title: 'Ivory Agbada', status: 'pending' };
  const price = { subtotal: 45_000, fabric_cost: 38_000, fabric_source: 'tailor', apply_vat: true };
  await business
    .from('brovik_orders')
    .insert({ ...order, ...sides, ...price, transaction_origin: 'orvanta_client' })
    .throwOnError();
  const bill = { id: 'PI-1', order_id: 'BM-1', serial_no: 'PI-20261104-0418' };
  await business
    .from('brovik_invoices')
    .insert({ ...bill, tailor_uid: tailor.id })
    .throwOnError();
  const { data } = await business
    .rpc('cofra_upsert_brovik_receivable', {
      p_reference: 'VURE-PF-20261104-8K2M4Q',
      p_payload: { invoice_id: 'PI-1', order_id: 'BM-1', proforma_no: bill.serial_no },
    })
    .throwOnError();
  await business
    .from('cofra_receivables')
    .update({ status: 'sent_awaiting_payment' })
    .eq('id', data.id)
    .throwOnError();
  return data.cofra_reference;
}

test('a client adds money, pays an invoice and withdraws the rest, which staff approve', async () => {
  const ada = await createPerson(app.address, 'Ada Obi');
  const reference = await sendInvoice(await createPerson(app.address, 'Tunde Balogun'), ada);
  const phone = await openPhone(app, { person: ada, width: 360 });
  const payload = encodeURIComponent(JSON.stringify({ receivableRef: reference }));
  await phone.goto(`${app.address}/feature-return?target=cofra&payload=${payload}`);
  await see(phone, 'Balogun & Sons Bespoke');
  await press(phone, 'Back');
  await picture(phone, 'to-pay');
  await press(phone, /Ivory Agbada/);
  await picture(phone, 'too-little');

  await press(phone, 'Add ₦89,385');
  await phone.getByLabel('Amount').fill('100000');
  await picture(phone, 'add');
  await press(phone, 'Continue to payment');
  await phone.waitForURL('**/payments/pay?**');
  await picture(phone, 'provider');
  await press(phone, 'Pay');

  await press(phone, 'Pay ₦89,385');
  await phone.getByLabel('New PIN').fill('1234');
  await phone.getByLabel('Repeat the PIN').fill('1234');
  await picture(phone, 'pin');
  await phone.getByRole('button', { name: 'Pay ₦89,385' }).last().tap();
  await see(phone, 'This invoice is paid.');
  await picture(phone, 'paid');
  await press(phone, 'Back');
  await see(phone, '₦10,615');

  await press(phone, 'Withdraw');
  await press(phone, 'Bank');
  await phone.getByRole('radio', { name: 'Zuma Bank' }).tap();
  await phone.getByLabel('Account number').fill('0123454471');
  await picture(phone, 'account');
  await press(phone, 'Add account');
  await phone.getByLabel('Amount').fill('5000');
  await see(phone, '₦4,950');
  await picture(phone, 'withdraw');
  await press(phone, 'Withdraw ₦5,000');
  await phone.getByLabel('PIN', { exact: true }).fill('4321');
  await press(phone, 'Withdraw ₦5,000');
  await see(phone, 'This is not your PIN. You have 4 more tries.');
  await phone.getByLabel('PIN', { exact: true }).fill('1234');
  await press(phone, 'Withdraw ₦5,000');
  await see(phone, 'Waiting for approval');
  await see(phone, '₦5,615');
  await picture(phone, 'home');

  const ngozi = await createPerson(app.address, 'Ngozi Ubah');
  await runDevActionAt(app.address, 'staff/setRoles', ngozi.id, 'finance_admin');
  const desk = await openPhone(app, { person: ngozi });
  await openSection(desk, 'Commander');
  await press(desk, 'REVIEW: ₦4,950');
  await see(desk, 'Zuma Bank 0123454471');
  await press(desk, 'APPROVE WITHDRAWAL');
  await see(phone, 'Approved, on its way to the bank');
  await press(desk, 'REVIEW: ₦4,950');
  await press(desk, 'SETTLE WITHDRAWAL');
  await phone.getByText('Approved, on its way').waitFor({ state: 'detached' });
  await picture(phone, 'settled');
});
