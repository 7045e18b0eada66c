/*
 * Takes business cards out of the studio to other people, as files and through the app. The first
 * test publishes a card, inspects the bytes of the exported files, and then walks back through the
 * browser's history. The second has two connected people: a card is granted, revoked, asked for
 * and granted again, with each change checked on the receiver's phone. Both start from
 * `createCard`, which leaves the phone on the preview of a new, unpublished card.
 */
import assert from 'node:assert/strict';
import { readFile, writeFile } from 'node:fs/promises';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { openPhoneWithContacts } from './chats';
import { createPerson, openPhone, picturesOf, press, runDevActionAt } from './phone';

const app = startApp();
const picture = picturesOf('cardSharing');

/** The file that the browser gets in place of the phone's share sheet. */
async function shared(phone: Page, button: string): Promise<{ name: string; content: Buffer }> {
  // The wait for the download is set up before the press, so a quick download isn't missed. The
  // content is read into memory at once, and callers needn't care how long the browser keeps its
  // file.
  const [file] = await Promise.all([phone.waitForEvent('download'), press(phone, button)]);
  return { name: file.suggestedFilename(), content: await readFile(await file.path()) };
}

async function createCard(phone: Page, name: string): Promise<void> {
  await phone.goto(`${app.address}/bcg`);
  await press(phone, 'Continue to contact details');
  await phone.getByLabel('Card Name').fill(name);
  // What is left empty doesn't show on the card.
  const others = ['Profession or title', 'Company or brand', 'Phone number', 'Email address'];
  // Clears six fields, from “Card Profession or title” to “Card Tagline”, so that nothing filled
  // in beforehand gets onto the card.
  for (const label of [...others, 'Website', 'Tagline']) {
    await phone.getByLabel(`Card ${label}`).fill('');
  }
  await press(phone, 'Review card');
  await press(phone, 'Create editable card');
  await phone.getByRole('tab', { name: 'Preview' }).tap();
}

test('a card is reviewed, published, and leaves the phone as files', async () => {
  // The “ọ” lies outside Latin-1, so the name also tests the encoding of the contact file further
  // down.
  const person = await createPerson(app.address, 'Ngọzi Okafor');
  const phone = await openPhone(app, { person });
  await createCard(phone, 'Ngọzi Okafor');
  await picture(phone, 'tools');
  await press(phone, 'Publishing wizard');
  await phone.getByText('Checks passed.').waitFor();
  await picture(phone, 'ready');
  await press(phone, 'Confirm publishing');
  await press(phone, 'Publish card');
  await phone.getByText('Business card published at revision 1.').waitFor();
  await picture(phone, 'published');

  const png = await shared(phone, 'PNG');
  assert.match(png.name, /-front\.png$/);
  // A PNG starts with 8 bytes of signature, then 4 for the length and 4 for the type of its first
  // chunk. The width is therefore at byte 16 and the height at byte 20.
  assert.equal(png.content.readUInt32BE(16), 1050);
  const pdf = await shared(phone, 'PDF');
  // Latin-1 turns each byte into one character, so the binary parts of the PDF do no harm. `\b`
  // leaves out `/Type /Pages`, the node that groups the pages, and two remain for the two sides.
  assert.equal(pdf.content.toString('latin1').match(/\/Type \/Page\b/g)?.length, 2);

  await press(phone, 'Contact vCard');
  await phone.getByLabel('vCard Display name').fill('Ngọzi Okafor');
  await picture(phone, 'contact-file');
  const { content } = await shared(phone, 'Export selected contact fields');
  // Lines of a vCard end in CR LF. With both ends in the pattern, the name must fill its line
  // exactly.
  assert.match(content.toString('utf8'), /\r\nFN:Ngọzi Okafor\r\n/);

  await press(phone, 'Share card');
  await phone.getByRole('img', { name: 'Invitation artwork' }).waitFor();
  await picture(phone, 'invitation');
  await phone.getByRole('checkbox', { name: /^I confirm/ }).tap();
  const invitation = await shared(phone, 'Share Invitation + Card');
  // Byte 20 holds the height, as explained for the first PNG.
  assert.equal(invitation.content.readUInt32BE(20), 1180);
  // The path is relative to the working directory, so the tests have to be started from the folder
  // that contains `e2e`, and the screenshots folder must exist.
  await writeFile('e2e/screenshots/cardSharing-artwork.png', invitation.content);
  await press(phone, 'OK');
  await press(phone, 'View invitation records for this card');
  await phone.getByText('Created / linked: ').waitFor();

  // Pages that lead to each other don't pile up on the way back.
  await press(phone, 'Edit Business Card');
  await phone.getByRole('tab', { name: 'Preview' }).tap();
  await press(phone, 'Share card');
  await press(phone, 'Edit Business Card');
  await phone.getByRole('tab', { name: 'Layout' }).waitFor();
  // Only then does the browser's history lead from the design to the library.
  await phone.waitForFunction(() => history.state?.isSpare);
  // One step back must reach the library and a second one the dashboard. If the visits to the
  // sharing page had piled up, one of those would appear instead.
  await phone.goBack();
  await phone.getByText('My card designs').waitFor();
  await phone.goBack();
  await phone.getByRole('tab', { name: 'Dashboard' }).waitFor();
  // The code contains markup. The page must show it literally: read as HTML, the `<i>` would
  // vanish from the text and the next wait would time out.
  await phone.goto(`${app.address}/invite?ref=${encodeURIComponent('<i>NGO-1')}`);
  await phone.getByText('<i>NGO-1').waitFor();
  await picture(phone, 'invite-page');
});

test('a contact sees a card while it is given, and can ask for one', async () => {
  const [ngozi, kemi] = [
    await createPerson(app.address, 'Ngozi Okafor'),
    await createPerson(app.address, 'Kemi Bello'),
  ];
  // They are connected before their phones open, because each phone is opened with the other
  // person as a contact.
  await runDevActionAt(app.address, 'people/connect', ngozi.id, kemi.id);
  const [ngozis, kemis] = [
    await openPhoneWithContacts(app, ngozi, [kemi]),
    await openPhoneWithContacts(app, kemi, [ngozi]),
  ];
  await createCard(ngozis, 'Ngozi Okafor');
  await press(ngozis, 'Publishing wizard');
  await press(ngozis, 'Confirm publishing');
  await press(ngozis, 'Publish card');
  await press(ngozis, 'Share card');
  await ngozis.getByText('Select a published Business Card').waitFor();
  await picture(ngozis, 'sharing');

  await press(kemis, 'Manage Contacts');
  await press(kemis, /Ngozi Okafor/);
  // The card is already published here, yet the contact sees nothing: publishing doesn't share it
  // with anybody.
  await kemis.getByText('No published Business Card has been shared with you.').waitFor();
  await picture(kemis, 'no-card');

  await press(ngozis, 'Share with an Orvanta contact / View received cards');
  await press(ngozis, 'Share card internally with Kemi Bello');
  await press(ngozis, 'Grant card access');
  await press(ngozis, 'OK');
  await picture(ngozis, 'contacts');
  // Leaves the contact and opens it again, so that the page loads with the new grant.
  await press(kemis, 'Back');
  await press(kemis, /Ngozi Okafor/);
  // Waits for the image inside the button, as the button could be there before the card is drawn.
  await kemis
    .getByRole('button', { name: 'Zoom published business card' })
    .locator('img')
    .waitFor();
  await picture(kemis, 'received');
  await press(kemis, 'Zoom published business card');
  await press(kemis, 'Turn the card over');
  await kemis.getByRole('button', { name: 'Turn the card over' }).locator('img').waitFor();
  await picture(kemis, 'enlarged');
  await press(kemis, 'Close card');

  await press(ngozis, 'Revoke card access for Kemi Bello');
  await press(ngozis, 'Revoke');
  await press(ngozis, 'OK');
  // The grant is gone on the server, and the refresh makes this phone notice it. After that a card
  // can be requested.
  await press(kemis, 'Refresh');
  await press(kemis, 'Send Business Card Request');
  await press(kemis, 'Send request');
  await press(kemis, 'OK');
  await kemis.getByText('Card request pending').waitFor();
  await picture(kemis, 'asked');
  await press(kemis, 'Request in Chat Instead');
  // The prepared message is the value of a text field and not text in the document, so the
  // property is read. `some` allows for other text fields on the page.
  await kemis.waitForFunction(() =>
    [...document.querySelectorAll('textarea')].some(({ value }) =>
      value.startsWith('Hello, could you please share your Business Card'),
    ),
  );

  await press(ngozis, /^Business Card Request: Kemi Bello asks/);
  await ngozis.getByText('Request from Kemi Bello').waitFor();
  await picture(ngozis, 'request');
  await press(ngozis, 'Accept and Share Card');
  await press(ngozis, 'Accept and share');
  await press(ngozis, 'OK');
  await kemis.goto(`${app.address}/contacts`);
  await press(kemis, /Ngozi Okafor/);
  // The card was published once in this test, so the accepted request must deliver version 1
  // again.
  await kemis.getByText('Published shared card · version 1').waitFor();
});
