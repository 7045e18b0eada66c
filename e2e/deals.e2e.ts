/*
 * Takes an enquiry to a business through quotation, bargain and agreement to a contract with both
 * signatures and a witness, and checks what happens when two people edit one quotation. Buyer,
 * provider and witness have pages of their own, and most steps need the other side's previous one,
 * so the order can't be changed freely. The helpers contain the steps that more than one person or
 * test goes through. They share the subject "Aso-ebi for 45 guests", by which the case is found
 * again later.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { openPhoneWithContacts } from './chats';
import { createPerson, openPhone, openTab, picturesOf, press, runDevActionAt, see } from './phone';

const app = startApp();
const picture = picturesOf('deals');

/**
 * Pages in this menu are picked by test id, so the name has to be the one in the id, such as
 * "Agreements".
 */
async function openPage(phone: Page, name: string): Promise<void> {
  await phone.getByRole('tab', { name: /^More destinations/ }).tap();
  await phone.getByTestId(`kelbo-more-${name}`).tap();
}

async function ask(phone: Page, business: string): Promise<void> {
  await phone.goto(`${app.address}/features/kelbo/`);
  await press(phone, /^B&N/);
  await openTab(phone, 'Discover');
  await press(phone, `Enquire ${business}`);
  // The subject is repeated in the labels that later steps press, so a change here has to be made
  // there too.
  await phone.getByLabel('Enquiry subject').fill('Aso-ebi for 45 guests');
  await phone.getByLabel('Explain your request').fill('Can you sew 45 gowns in wine lace?');
  await press(phone, 'Submit enquiry');
  await see(phone, 'Enquiry submitted.');
}

/** Opens what the business was asked. */
async function openCase(phone: Page, business: string): Promise<void> {
  await phone.goto(`${app.address}/features/kelbo/`);
  // The person starts as a private customer and has to switch to the business first, as the
  // enquiry is addressed to the business.
  await press(phone, 'Act as Personal');
  await phone.getByText('Authorized Business Representative').tap();
  await phone.getByText(business).tap();
  await press(phone, /^C&R/);
  await openTab(phone, 'Enquiries');
  await press(phone, 'Open case: Aso-ebi for 45 guests');
}

/**
 * The quantity is fixed at 45, so the price alone decides the total: 28500 gives 1,282,500 and
 * 30000 gives 1,350,000.
 */
async function fillTerms(phone: Page, price: string): Promise<void> {
  await phone.getByLabel('Quotation scope').fill('45 aso-ebi gowns in wine lace, lined, with gele');
  await phone.getByLabel('Delivery terms').fill('Half on order, half at the last fitting');
  await phone.getByLabel('Item 1 description').fill('Gown in wine lace');
  await phone.getByLabel('Item 1 quantity').fill('45');
  await phone.getByLabel('Item 1 unit price (NGN)').fill(price);
}

/**
 * Approval comes before the signature, and both ask for a confirmation. The version has to be a
 * draft that this side hasn't approved yet.
 */
async function approveAndSign(phone: Page): Promise<void> {
  await press(phone, 'Review and approve draft');
  await press(phone, 'Confirm draft approval');
  await press(phone, 'Sign this version');
  await picture(phone, 'signing');
  await press(phone, 'Confirm signature');
}

test('an enquiry becomes a contract that both sides and their witness have signed', async () => {
  const [chi, ola, wale] = await Promise.all(
    ['Chi Okeke', 'Ola Ade', 'Wale Witness'].map((name) => createPerson(app.address, name)),
  );
  // Tells the type checker that the three are there, as a mapped array doesn't promise its length.
  assert(chi && ola && wale);
  await runDevActionAt(app.address, 'kelbo/found', ola.id, 'Adunni Stitches');

  // The witness is a contact on both parties' phones, because each of them has to find him there
  // to nominate him.
  const buyer = await openPhoneWithContacts(app, chi, [wale]);
  await ask(buyer, 'Adunni Stitches');

  const provider = await openPhoneWithContacts(app, ola, [wale], { width: 360 });
  await openCase(provider, 'Adunni Stitches');
  await press(provider, 'View quotation');
  await press(provider, 'Create draft');
  // Saved while still empty, to see that the scope and the terms are asked for.
  await press(provider, 'Save quotation draft');
  await see(provider, 'Enter the scope and delivery terms.');
  await fillTerms(provider, '28500');
  // The second item is left empty and has to be removable again; the total at the issue below is
  // that of the first item alone.
  await press(provider, 'Add line item');
  await picture(provider, 'draft');
  await press(provider, 'Remove item 2');
  await press(provider, 'Save quotation draft');
  await see(provider, 'Draft saved.');
  await press(provider, 'Issue quotation');
  // 45 gowns at 28,500 make 1,282,500. The dot after NGN stands for whatever kind of space the
  // currency format puts there.
  await see(provider, /Share this draft with the customer for NGN.1,282,500\.00\?/);
  await picture(provider, 'issue');
  await press(provider, 'Confirm issue quotation');
  await see(provider, 'Quotation issued.');

  await buyer.goto(`${app.address}/features/kelbo/`);
  await press(buyer, /^C&R/);
  await openTab(buyer, 'Enquiries');
  await press(buyer, 'View conversation: Aso-ebi for 45 guests');
  await press(buyer, 'View quotation');
  await see(buyer, 'Version 1 · Issued');
  await picture(buyer, 'quotation');
  await press(buyer, 'Open Hesker bargain');
  await press(buyer, 'Start from quotation');
  await press(buyer, 'Send first offer');
  await see(buyer, 'Offer sent.');
  await picture(buyer, 'offer');

  await press(provider, 'Open Hesker bargain');
  await press(provider, 'Make counteroffer');
  // Only the price changes; the rest of the counteroffer is taken over from the buyer's offer.
  await provider.getByLabel('Item 1 unit price (NGN)').fill('27000');
  await press(provider, 'Send counteroffer');
  await see(provider, 'Counteroffer sent.');

  // The buyer, who waits for it, need not reload.
  await see(buyer, 'Offer 2 · Provider · Open counteroffer');
  await picture(buyer, 'counteroffer');
  await press(buyer, 'Accept offer');
  await press(buyer, 'Confirm accept offer');
  await press(buyer, 'Open Jantel agreement');
  await picture(buyer, 'accepted');
  await press(buyer, 'Create agreement draft');
  await see(buyer, 'Draft · Version 1');

  await openPage(provider, 'Agreements');
  await press(provider, 'Open agreement case: Aso-ebi for 45 guests');
  await press(provider, 'Review and approve draft');
  await press(provider, 'Confirm draft approval');
  await see(provider, /^Provider approved/);
  // Stops short of the confirmation on purpose, so that the provider is about to sign while the
  // version is replaced.
  await press(provider, 'Sign this version');

  // Meanwhile a review declines the first version, and the buyer makes the second one.
  await press(buyer, 'Request Ridaviv Ozozaz review');
  await buyer.getByLabel('Reason for requesting review').fill('Is the delivery clear enough?');
  await press(buyer, 'Submit for review');
  await see(buyer, 'Signatures are paused by Ridaviv Ozozaz review.');
  await picture(buyer, 'review');
  // The id is cut out of the text on the page, as the dev action needs it: "Agreement ID X"
  // becomes "X".
  const agreement = await buyer.getByText(/^Agreement ID/).textContent();
  const id = agreement?.replace('Agreement ID ', '') ?? '';
  await runDevActionAt(app.address, 'kelbo-agreements/decline', id, 'Name the day.');
  // The decision was made on the server, so the buyer reloads before a new draft can be created.
  await press(buyer, 'Reload agreement');
  await press(buyer, 'Create agreement draft');
  await see(buyer, 'Draft · Version 2');

  // Nobody signs by mistake what they haven't read.
  await provider.getByRole('button', { name: 'Confirm signature' }).waitFor({ state: 'detached' });
  await see(provider, 'Draft · Version 2');
  // The provider's approval of version 1 doesn't carry over, so the second version is approved
  // again before it is signed.
  await approveAndSign(provider);
  await see(provider, /^Provider signed/);
  await approveAndSign(buyer);
  for (const phone of [buyer, provider]) {
    await see(phone, 'Both party signatures recorded. Agreement finalization is pending.');
    await see(phone, 'Witness and finalization');
  }
  await picture(provider, 'both-signed');
  // Both sides have to nominate the witness. After the first nomination that side is still
  // waiting, and after the second the provider waits for the witness alone.
  for (const phone of [buyer, provider]) {
    await press(phone, 'Nominate witness');
    await phone.getByLabel('Find an Orvanta contact').fill('wale');
    await press(phone, 'Select Wale Witness');
    await press(phone, 'Confirm witness nomination');
    await see(phone, /^Waiting for/);
  }
  await see(provider, 'Waiting for the nominated witness to confirm');
  await picture(provider, 'nominated');

  const witness = await openPhone(app, { person: wale });
  await witness.goto(`${app.address}/features/kelbo/`);
  await press(witness, /^C&R/);
  await openPage(witness, 'Agreements');
  await picture(witness, 'invitations');
  await press(witness, 'Open witness invitation: Aso-ebi for 45 guests');
  // The witness sees who has signed before confirming it.
  await see(witness, /^Buyer signature · Chi Okeke/);
  await press(witness, 'Confirm as witness');
  await picture(witness, 'witness');
  await press(witness, 'Record witness signature');
  await see(witness, 'Witness confirmation recorded');

  // Both open the confirmation before either confirms, and then confirm at the same time.
  // Whichever comes second must not fail, so both have to end at the same finalized version.
  for (const phone of [provider, buyer]) await press(phone, 'Finalize agreement');
  await Promise.all([provider, buyer].map((phone) => press(phone, 'Confirm finalization')));
  for (const phone of [provider, buyer]) {
    await see(phone, 'Agreement finalized');
    await see(phone, 'Executed · Version 2');
  }
  await picture(provider, 'final');
  await picture(buyer, 'final-too');
  await buyer.goto(`${app.address}/features/kelbo/`);
  await press(buyer, /^C&R/);
  await openTab(buyer, 'Work');
  await see(buyer, 'Aso-ebi for 45 guests');
});

test('two people who prepare the same quotation lose nothing of what they typed', async () => {
  const [ngozi, bola, hadiza] = await Promise.all(
    ['Ngozi Eze', 'Bola Sani', 'Hadiza Bello'].map((name) => createPerson(app.address, name)),
  );
  assert(ngozi && bola && hadiza);
  const business = 'Ibadan Gowns';
  await runDevActionAt(app.address, 'kelbo/found', bola.id, business);
  // Hadiza may act for Bola's business too, which is how two people come to the same enquiry.
  await runDevActionAt(app.address, 'kelbo/appoint', hadiza.id, business);
  await ask(await openPhone(app, { person: ngozi }), business);
  const owner = await openPhone(app, { person: bola });
  const helper = await openPhone(app, { person: hadiza });
  // Both start their draft before either has saved, so neither page knows of the other's.
  for (const phone of [owner, helper]) {
    await openCase(phone, business);
    await press(phone, 'View quotation');
    await press(phone, 'Create draft');
  }
  await fillTerms(helper, '28500');
  await press(helper, 'Save quotation draft');
  await see(helper, 'Draft saved.');

  await fillTerms(owner, '30000');
  await press(owner, 'Save quotation draft');
  // The helper has saved first, so the owner's save is refused instead of overwriting it. The
  // total shown, 45 × 28,500 = 1,282,500, is the helper's.
  await see(owner, /^Somebody else has changed this draft/);
  await see(owner, /NGN.1,282,500\.00/);
  await press(owner, 'Reload quotation');
  await picture(owner, 'newer-draft');
  // Reloading brings in the newer draft but keeps what the owner typed. That is why saving again
  // succeeds, now with 45 × 30,000 = 1,350,000.
  assert.equal(await owner.getByLabel('Item 1 unit price (NGN)').inputValue(), '30000');
  await press(owner, 'Save quotation draft');
  await see(owner, 'Draft saved.');
  await see(owner, /NGN.1,350,000\.00/);
});
