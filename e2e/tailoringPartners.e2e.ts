/*
 * Checks how tailoring businesses work with each other: becoming partners, passing on a part of an
 * order, and keeping track of stock and delivery. The tests write people, orders and partnerships
 * straight into the database with each business's own client, and use the phones for the steps
 * they are about. Where two businesses take part, each has its own open page, and an action on one
 * has to show on the other. All tests share one running app, so each creates its own businesses.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { createHostedClient } from '../backend/testing/server';
import { startApp } from './app';
import { createPerson, openPhone, picturesOf, press, type SeededPerson, see } from './phone';

const app = startApp();
const picture = picturesOf('tailoring-partners');

/**
 * Returns the person together with a client that writes in that person's name. The shop ids differ
 * from call to call, as the tests share one server.
 */
async function openBusiness(name: string, shopId: string) {
  const person = await createPerson(app.address, name);
  process.env.TEST_SERVER_ADDRESS = app.address;
  const client = createHostedClient(person.token);
  const profile = {
    owner_uid: person.id,
    stable_shop_id: shopId,
    business_name: `${name} Atelier`,
  };
  await client.from('brovik_business_profiles').insert(profile).throwOnError();
  return { ...person, client };
}

/**
 * Opens the feature as a business and ends on its list of passed-on work. Whatever the page should
 * show at once has to be in the database before.
 */
async function openSublets(person: SeededPerson, width?: number): Promise<Page> {
  const phone = await openPhone(app, { person, width });
  await phone.goto(`${app.address}/features/brovik-manager/`);
  await press(phone, 'Tailor / Business');
  await phone.getByRole('tab', { name: 'Sublet', exact: true }).tap();
  return phone;
}

test('two businesses become partners, and part again', async () => {
  const folake = await openBusiness('Folake Ade', 'SHOP-FOL-1001');
  const musa = await openBusiness('Musa Bello', 'SHOP-MUS-1002');
  const sides = { business_a_uid: folake.id, business_b_uid: musa.id };
  // The first business asks and the second is asked, so the request to accept appears on the
  // second phone.
  const link = { id: 'new', ...sides, initiator_uid: folake.id, recipient_uid: musa.id };
  await folake.client.from('brovik_b2b_relationships').insert(link).throwOnError();

  // Opened one after the other, when the request is already stored.
  const [asking, asked] = [await openSublets(folake), await openSublets(musa, 360)];
  await see(asked, 'INCOMING B2B HANDSHAKE');
  await picture(asked, 'incoming');
  await press(asked, 'Accept');
  await see(asked, 'B2B relationship established.');
  await picture(asked, 'partners');

  await press(asking, 'Suspend');
  await see(asking, /can’t be undone/);
  await picture(asking, 'suspend');
  // The warning is closed without suspending anything, since the partnership has to be there still
  // for the next step to end it.
  await press(asking, 'Cancel');
  await press(asking, 'End Relationship');
  // The button that confirms has the same name as the one that asked, so the last one is meant.
  await asking.getByRole('button', { name: 'End Relationship' }).last().tap();
  await see(asking, 'B2B relationship ended.');
});

// The phones play the originating business and its partner. The offer goes through several rounds
// of bargaining, then material, progress and the finished work pass between them, each step
// waiting for the other side. The original order can't be finished until the work is back and
// approved.
test('work is offered, bargained for, done by the partner and given back', async () => {
  const folake = await openBusiness('Folake Ade', 'SHOP-FOL-2001');
  const musa = await openBusiness('Musa Bello', 'SHOP-MUS-2002');
  const sides = { business_a_uid: folake.id, business_b_uid: musa.id };
  await folake.client
    .from('brovik_b2b_relationships')
    .insert({ id: 'new', ...sides, initiator_uid: folake.id, recipient_uid: musa.id })
    .throwOnError();
  const accepted = { status: 'active' };
  await musa.client
    .from('brovik_b2b_relationships')
    .update(accepted)
    .eq('business_a_uid', folake.id < musa.id ? folake.id : musa.id)
    .throwOnError();
  const order = { id: 'BM-2', serial_no: 'BM-481207', garment_type: 'Agbada' };
  const url = `${app.address}/storage/v1/object/public/chat-media/agbada.png`;
  const style_references = [{ type: 'image', url }];
  const measurements = [{ label: 'Chest', value: '102', unit: 'cm', clientName: 'Ada Obi' }];
  // Measurements and the style reference belong to the order, and the partner has to see them with
  // the offer.
  await folake.client
    .from('brovik_orders')
    .insert({
      ...{ ...order, business_uid: folake.id, tailor_uid: folake.id, client_name: 'Ada Obi' },
      ...{ status: 'in_progress', measurements, style_references, created_at_ms: Date.now() },
      due_date_ms: Date.UTC(2026, 0, 5),
    })
    .throwOnError();
  // The upload, the attachment's row and the wait for the file later all use this one path, so
  // they can't drift apart.
  const fabric = { storage_bucket: 'chat-media', storage_path: 'brovik-orders/BM-2/fabric.png' };
  await folake.client.storage
    .from(fabric.storage_bucket)
    .upload(fabric.storage_path, readFileSync('assets/icon.png'), { contentType: 'image/png' });
  const attached = { order_id: order.id, attachment_type: 'fabric_image' };
  // Ties the uploaded file to the order. Its original name is what the partner will read.
  await folake.client
    .from('brovik_relay_attachments')
    .insert({ ...attached, ...fabric, original_name: 'Lace.png', sender_uid: folake.id })
    .throwOnError();

  const [origin, receiver] = [await openSublets(folake), await openSublets(musa, 360)];
  const openOrders = () => origin.getByRole('tab', { name: 'Orders', exact: true }).tap();
  const finishOrder = () => origin.getByRole('radio', { name: 'Ready' }).tap();
  await press(origin, /^Agbada/);
  await origin.getByRole('radio', { name: /^Specific Production Scope/ }).tap();
  await origin.getByRole('checkbox', { name: 'Embroidery' }).tap();
  await origin.getByRole('radio', { name: /^Musa Bello Atelier/ }).tap();
  await origin.getByLabel('Proposed Sublet amount').fill('20000');
  await press(origin, /^COMPLETION DATE/);
  // Takes the date that the picker starts with. It lies after the client's date, 5 January 2026
  // (months count from 0 in Date.UTC), which brings up the notice. The notice doesn't keep the
  // offer from being sent.
  await press(origin, 'Confirm Date');
  await see(origin, 'That is after your client’s delivery date, 05/01/2026.');
  await origin.getByLabel('Handover method').fill('At the shop');
  await origin.getByLabel('Return method').fill('By courier');
  await picture(origin, 'offer');
  await press(origin, 'Send Sublet Offer');
  await see(origin, 'WAITING FOR THE OTHER T/B');

  // The Action Center leads to the offer.
  await receiver.getByRole('tab', { name: 'Home', exact: true }).tap();
  await press(receiver, /^Action Center/);
  await see(receiver, 'Agbada · New Sublet offer');
  await see(receiver, 'Folake Ade Atelier offers you work: ₦20,000.');
  await receiver.getByRole('button', { name: 'Open Sublet' }).first().tap();
  await press(receiver, 'Back to Sublet list');
  await see(receiver, 'Agbada: Embroidery');
  await press(receiver, /^Agbada BM-481207/);
  // The measurement and the style picture are there while the offer is still open, before the
  // partner has agreed to anything.
  await see(receiver, '102 cm');
  await receiver.getByLabel('Style reference 1').waitFor();
  // The second round: the partner answers 20,000 with 25,000.
  await receiver.getByLabel('Counter amount').fill('25000');
  await press(receiver, 'Send Counteroffer');
  await see(receiver, 'WAITING FOR THE OTHER T/B');

  await see(origin, 'Respond to Current Proposal');
  await picture(origin, 'answer');
  // The business bargains on from another phone.
  const { data: offer } = await folake.client.from('brovik_sublet_offers').select().single();
  // Round 3 follows the offer and the counteroffer. It is written past the open page, with the
  // same date and a new amount of 22,000.
  const round = { offer_id: offer.id, round_number: 3, proposed_by_uid: folake.id, amount: 22_000 };
  await folake.client
    .from('brovik_sublet_negotiation_rounds')
    .insert({ ...round, completion_date: offer.completion_date })
    .throwOnError();
  // Answers the 25,000 that the page was showing, which is no longer the latest round, so it is
  // refused. Afterwards the page waits for the partner, because the newest proposal is now the
  // business's own.
  await press(origin, 'Accept');
  await see(origin, 'Offer changed. Refresh and try again.');
  await press(origin, 'OK');
  await see(origin, 'WAITING FOR THE OTHER T/B');

  await see(receiver, /₦22,000/);
  // Starts to listen before the press, as the fabric's file may come right after the agreement. An
  // earlier reply wouldn't be noticed.
  const lace = receiver.waitForResponse((reply) => reply.url().endsWith(fabric.storage_path));
  await press(receiver, 'Accept');
  await see(receiver, 'Waiting for originating T/B.');
  await see(receiver, 'Lace.png');
  // The name alone would show even if the file couldn't be read, so the reply itself is checked
  // too.
  assert.equal((await lace).ok(), true);
  await press(origin, 'Confirm Handover Ready');
  await see(origin, 'Waiting for receiving T/B.');
  await openOrders();
  await press(origin, /^Agbada/);
  // Tries to finish the order too early. The work is still with the partner, so an alert has to
  // come up instead.
  await finishOrder();
  await see(origin, 'Sublet Return Approval Required');
  await press(origin, 'OK');
  await see(origin, /^1 child Sublet must be returned and approved/);
  await see(origin, 'No production progress evidence has been submitted yet.');
  await press(receiver, 'Confirm Materials Received');
  await press(receiver, 'Start Production');
  await receiver.getByLabel('Add Production Update').fill('The collar is done');
  const chosen = receiver.waitForEvent('filechooser');
  await press(receiver, 'Add Photo');
  await (await chosen).setFiles('assets/icon.png');
  // The photo has to be in the form before the update is saved.
  await receiver.getByLabel(/^Remove Photo/).waitFor();
  await press(receiver, 'Save Update');
  await see(receiver, /Stage: In Progress/);
  await receiver.getByLabel('Progress photo').waitFor();
  await picture(receiver, 'work');
  // The order shows the newest without being opened again.
  await see(origin, 'PROGRESS EVIDENCE · 1');
  await see(origin, 'The collar is done');
  await see(origin, 'Not Returned');
  await picture(origin, 'order');
  // The partner's last two steps. From here the originating business has to approve the work and
  // then complete it.
  await press(receiver, 'Mark Ready for Return');
  await press(receiver, 'Mark Returned');
  await see(receiver, 'Waiting for originating T/B.');

  await origin.getByRole('tab', { name: 'Sublet', exact: true }).tap();
  await see(origin, 'The collar is done');
  await press(origin, 'Approve Returned Work');
  await press(origin, 'Complete Sublet');
  await see(origin, 'SUBLET COMPLETED');
  await picture(origin, 'completed');
  await openOrders();
  // The same step that was refused before now goes through, because the work has come back and is
  // approved.
  await finishOrder();
  await origin.getByRole('radio', { name: 'Ready', checked: true }).waitFor();
  await see(origin, 'RETURN CONTROL CLEAR');
  await see(origin, 'Returned & Approved');
});

test('stock is counted, and delivery is planned but never claimed', async () => {
  const folake = await openBusiness('Folake Ade', 'SHOP-FOL-3001');
  // Already ready when it is stored, so its delivery can be planned without going through
  // production.
  const order = { id: 'BM-3', serial_no: 'BM-481208', title: 'Ivory Agbada', status: 'ready' };
  await folake.client
    .from('brovik_orders')
    .insert({ ...order, business_uid: folake.id, tailor_uid: folake.id, created_at_ms: Date.now() })
    .throwOnError();
  const phone = await openSublets(folake, 360);
  const openSettings = () => phone.getByRole('tab', { name: 'Settings', exact: true }).tap();
  await openSettings();
  await press(phone, /^Stock/);
  await phone.getByLabel('Material name').fill('Ankara');
  await phone.getByLabel('Quantity', { exact: true }).fill('5');
  await phone.getByLabel('Unit cost').fill('2500');
  await phone.getByLabel('Reorder alert level').fill('2');
  await press(phone, 'Save Material');
  await phone.getByRole('radio', { name: 'Ankara' }).tap();
  await phone.getByRole('radio', { name: 'BM-481208' }).tap();
  // More than the 5 in stock. The usage is recorded as 7, but the stock stops at 0 instead of −2,
  // and as 0 is below the reorder level of 2, the material is reported as low.
  await phone.getByLabel('Quantity used').fill('7');
  await press(phone, 'Record Usage');
  await see(phone, '7 yards used for BM-481208');
  await see(phone, 'Ankara is low: 0 yards. Reorder level is 2 yards.');
  await picture(phone, 'stock');

  await press(phone, 'Back');
  await press(phone, /^Delivery/);
  // The stages are pressed in their order, and the delivery is confirmed by a press of its own at
  // the end.
  await press(phone, 'Schedule Pickup');
  await press(phone, 'Ready For Pickup');
  await see(phone, 'ready for pickup');
  await picture(phone, 'delivery');
  await press(phone, 'Confirm Delivered');
  await see(phone, /delivered confirmed/);
});
