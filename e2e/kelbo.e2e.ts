/*
 * Drives the business feature through browser pages, one phone per person, and checks what each of
 * them gets to see. The first test carries one enquiry from a customer to the owner of a business,
 * on to a colleague, and back as a reply; the second takes a business away from somebody whose
 * case is open. The dev actions change who belongs to a business without going through the
 * screens. Both tests share one app, so they use different people and businesses to keep their
 * counts apart.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import {
  createPerson,
  openPhone,
  openTab,
  picturesOf,
  press,
  runDevActionAt,
  see,
  seedAccount,
} from './phone';

const app = startApp();
const picture = picturesOf('kelbo');

async function openKelbo(phone: Page, area: 'B&N' | 'C&R'): Promise<void> {
  await phone.goto(`${app.address}/features/kelbo/`);
  // Only the start of the label is matched, so the button may carry further text after the area's
  // short name.
  await press(phone, new RegExp(`^${area}`));
}

/** Acts for a business, in Clients & Relations. */
async function actFor(phone: Page, business: string): Promise<void> {
  await phone.goto(`${app.address}/features/kelbo/`);
  // The business is chosen on the landing page before C&R is entered, so that the area opens on
  // that business's side.
  await press(phone, 'Act as Personal');
  await phone.getByText('Authorized Business Representative').tap();
  await phone.getByText(business).tap();
  await press(phone, /^C&R/);
}

test('an enquiry is found its reader within a business, answered, and hidden from others', async () => {
  const [chi, ola, hadiza, eve] = await Promise.all(
    ['Chi Okeke', 'Ola Ade', 'Hadiza Bello', 'Eve Stranger'].map((name) =>
      createPerson(app.address, name),
    ),
  );
  // Satisfies the type checker where array elements count as possibly undefined. Promise.all keeps
  // the order of the names, so each variable holds the person meant.
  assert(chi && ola && hadiza && eve);
  // Both belong to the business before any phone opens, since the transfer further down picks the
  // second one by name.
  await runDevActionAt(app.address, 'kelbo/found', ola.id, 'Adunni Stitches');
  await runDevActionAt(app.address, 'kelbo/appoint', hadiza.id, 'Adunni Stitches');

  const customer = await openPhone(app, { person: chi });
  await openTab(customer, 'Services');
  await press(customer, 'Install Kelbo');
  await press(customer, 'Open Kelbo');
  await customer.waitForURL('**/features/kelbo/');
  await see(customer, 'Choose Module');
  await picture(customer, 'landing');
  await press(customer, /^B&N/);
  await see(customer, 'Explore your market');
  await picture(customer, 'home');
  await openTab(customer, 'Discover');
  await customer.getByLabel('Search businesses').fill('adunni');
  // The search is typed in lower case and has to find exactly one business, so a second one with
  // this word in its name would break the test.
  await see(customer, '1 business record');
  await picture(customer, 'directory');
  await press(customer, 'Save business');
  await see(customer, 'Save request recorded.');
  await press(customer, 'Enquire Adunni Stitches');
  await customer.getByText('Request for Quotation').tap();
  await customer.getByLabel('Enquiry subject').fill('Aso-ebi for 45 guests');
  await customer.getByLabel('Explain your request').fill('Can you sew 45 gowns in wine lace?');
  await picture(customer, 'enquiry-form');
  await press(customer, 'Submit enquiry');
  await see(customer, 'Enquiry submitted.');

  const owner = await openPhone(app, { person: ola, width: 360 });
  await actFor(owner, 'Adunni Stitches');
  await openTab(owner, 'Enquiries');
  // The number counts enquiries to this business, so no other may be sent to it earlier in the
  // run.
  await see(owner, 'Received by Adunni Stitches (1)');
  await picture(owner, 'inbox');
  await press(owner, 'Open case: Aso-ebi for 45 guests');
  await press(owner, 'Transfer');
  await owner.getByText('Hadiza Bello').tap();
  await owner.getByLabel('Handover reason').fill('She knows the family.');
  await picture(owner, 'handover');
  await press(owner, 'Confirm transfer');
  await see(owner, 'Transferred.');
  await see(owner, 'General queue · Hadiza Bello');
  await press(owner, 'View handover history');
  await picture(owner, 'case');

  const helper = await openPhone(app, { person: hadiza });
  await actFor(helper, 'Adunni Stitches');
  await openTab(helper, 'Enquiries');
  await press(helper, 'Open case: Aso-ebi for 45 guests');
  await helper
    .getByLabel('Reply on behalf of your business')
    .fill('Yes, ma. Please send the sizes.');
  await press(helper, 'Send reply');
  await see(helper, 'Reply recorded on this enquiry.');
  await picture(helper, 'replied');

  // Loads the feature anew, so the status and the reply are read from a fresh page and not from
  // the one the enquiry was sent on.
  await openKelbo(customer, 'C&R');
  await openTab(customer, 'Enquiries');
  await see(customer, 'Status: responded');
  await press(customer, 'View conversation: Aso-ebi for 45 guests');
  await see(customer, 'Yes, ma. Please send the sizes.');
  await picture(customer, 'answer');

  // Somebody else signs in while the feature lives on behind the main app.
  const mainApp = await customer.context().newPage();
  // A page of the same browser context shares its storage with the customer's page, which stays
  // open meanwhile.
  await seedAccount(mainApp, app.address, eve);
  // Dispatched by hand, as the page isn't really hidden and shown here. The feature has to return
  // to its landing screen on this event, without a reload.
  await customer.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await see(customer, 'Choose Module');
  await press(customer, /^C&R/);
  await openTab(customer, 'Enquiries');
  await see(customer, 'Sent enquiries (0)');
  // count() doesn't wait, so it means something only after the line above has shown that the list
  // is there.
  assert.equal(await customer.getByText('Aso-ebi').count(), 0);
});

test('who loses a business sees nothing of it any more', async () => {
  const [bola, ngozi] = await Promise.all(
    ['Bola Sani', 'Ngozi Eze'].map((name) => createPerson(app.address, name)),
  );
  assert(bola && ngozi);
  await runDevActionAt(app.address, 'kelbo/appoint', bola.id, 'Okafor Logistics');
  const asking = await openPhone(app, { person: ngozi });
  await openKelbo(asking, 'B&N');
  await openTab(asking, 'Discover');
  await press(asking, 'Enquire Okafor Logistics');
  await asking.getByLabel('Enquiry subject').fill('Ten cartons to Abuja');
  await asking.getByLabel('Explain your request').fill('Before Friday?');
  await press(asking, 'Submit enquiry');
  await see(asking, 'Enquiry submitted.');

  const phone = await openPhone(app, { person: bola });
  await actFor(phone, 'Okafor Logistics');
  await openTab(phone, 'Enquiries');
  await press(phone, 'Open case: Ten cartons to Abuja');
  // The reply is typed but not sent, so the business is lost in the middle of work on an open
  // case.
  await phone.getByLabel('Reply on behalf of your business').fill('Yes, with pleasure.');
  await runDevActionAt(app.address, 'kelbo/dismiss', bola.id, 'Okafor Logistics');
  // At once, without a tap.
  await see(phone, 'Not open to you');
  await picture(phone, 'refused');
  assert.equal(await phone.getByText('Ten cartons').count(), 0);

  // This was the only business given to the person, so the list of companies ends up empty.
  await press(phone, 'Switch company');
  await see(phone, 'There are no companies available for this account.');
});
