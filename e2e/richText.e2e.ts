/*
 * Writes a formatted message with the editor's tools, sends it, and compares what both phones
 * show, then does the same with a draft that has to outlive a restart. The editor is a page of its
 * own within a frame, while its tools are buttons of the app around it. A tool therefore takes
 * effect a moment after its press, and typing has to wait for that. Both tests use the same two
 * people and the same chat, so the second one finds the first one's messages there.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { FrameLocator, Locator, Page } from 'playwright-core';

import { startApp } from './app';
import { createContacts, openChat, openPhoneWithContacts, write } from './chats';
import { fingerOn } from './finger';
import { openTab, picturesOf, press, type SeededPerson, untilRemembered } from './phone';

let amara: SeededPerson;
let halima: SeededPerson;

const app = startApp(async (address) => {
  [amara, halima] = await createContacts(address, 'Amara Nwosu', 'Halima Sani');
});
/** Not while the editor is open and taps follow: after a screenshot the browser can put those elsewhere. */
const picture = picturesOf('richText');

/** The editor's page, and its text field. */
const editorOf = (place: Pick<Page, 'frameLocator'>) => place.frameLocator('iframe');
const textOf = (editor: FrameLocator) => editor.getByRole('textbox');

/** Presses a tool, and waits until the editor has obeyed: what is typed next could overtake it. */
async function pressTool(phone: Page, text: Locator, tool: string): Promise<void> {
  // The promise is wrapped in an object because evaluateHandle would wait for a bare one, and the
  // press below would never come. This way the listener is in place before the press. It runs in
  // the frame, where the command arrives.
  const command = await text.evaluateHandle(() => ({
    isObeyed: new Promise((resolve) => addEventListener('message', resolve, { once: true })),
  }));
  await press(phone, tool);
  // Now the promise itself is returned, and so awaited. The message event is dropped, as the test
  // needs only the moment, not the contents.
  await command.evaluate(({ isObeyed }) => isObeyed.then(() => undefined));
}

/** Chooses the app's own icon from the phone's pictures. */
async function addPicture(phone: Page, button: string): Promise<void> {
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, button);
  await (await choosing).setFiles('assets/icon.png');
}

test('a formatted message with a picture reads the same on the other phone, which answers in place', async () => {
  const amaras = await openPhoneWithContacts(app, amara, [halima]);
  // The narrow width checks that the table and the picture also fit a small phone.
  const halimas = await openPhoneWithContacts(app, halima, [amara], { width: 360 });
  // The editor's page comes along with the chat, so that it opens without a connection.
  const editorPage = amaras.waitForResponse(/\/html-\w+\.js/);
  await openChat(amaras, 'Halima Sani');
  await openChat(halimas, 'Amara Nwosu');
  // A response counts as received before its body is complete. Going offline at that point could
  // cut the editor's page off.
  await (await editorPage).finished();

  await amaras.context().setOffline(true);
  await press(amaras, 'Open full screen rich text editor');
  // Looked for within the dialog, as the full screen editor is meant and not one in the chat.
  const editor = editorOf(amaras.getByRole('dialog'));
  const text = textOf(editor);
  await text.waitFor();
  await amaras.context().setOffline(false);
  const type = (words: string) => text.pressSequentially(words);
  const nextLine = () => text.press('Enter');
  const use = (tool: string) => pressTool(amaras, text, tool);

  await openTab(amaras, 'Text');
  await use('Heading 1');
  await type('Order for Friday');
  await nextLine();
  await use('Bold');
  await type('Two bundles');
  // The second press switches bold off again, so that only "Two bundles" is bold.
  await use('Bold');
  await type(' of aso-oke');
  await nextLine();
  await use('Quote');
  await type('Friday is fine');
  await nextLine();
  await use('Normal');
  await openTab(amaras, 'Write');
  await use('Numbered list');
  await press(amaras, 'Choose font size');
  await amaras.getByRole('radio', { name: '18' }).tap();
  await amaras.getByRole('dialog', { name: 'Font size' }).waitFor({ state: 'detached' });
  // The keyboard writes on in the text, in the chosen size.
  await editor.locator('[role=textbox]:focus').waitFor();
  await amaras.keyboard.type('Cut');
  await editor.locator('[style*="18px"]', { hasText: 'Cut' }).waitFor();
  await nextLine();
  await type('Sew');
  await nextLine();
  // The first Enter after "Sew" begins a third item, and this one on the empty item ends the list.
  // The received message accordingly stops at "2.".
  await nextLine();
  await openTab(amaras, 'Table');
  await press(amaras, '2 by 6 table');
  await use('Insert');
  await type('Price');
  await use('Next cell');
  await type('₦28,500');
  await openTab(amaras, 'Review');
  // The search is in small letters but has to find "Sew", which becomes "Stitch" in the message.
  for (const [name, words] of [
    ['Find', 'sew'],
    ['Replace with', 'Stitch'],
  ] as const) {
    const field = amaras.getByRole('textbox', { name });
    await field.tap();
    // The keyboard stays with the text until then.
    await field.and(amaras.locator(':focus')).waitFor();
    await amaras.keyboard.type(words);
  }
  await use('Replace all');
  // Puts the cursor at the very end, so that the picture does not land where the last tool left
  // it.
  await text.press('Control+End');
  await openTab(amaras, 'Insert');
  await addPicture(amaras, 'Insert image');
  // The file is a PNG, but the editor gets it as WebP within the address. Sending before that
  // would leave the picture out.
  await editor.locator('img[src^="data:image/webp"]').waitFor();
  await press(amaras, 'Send rich text message');

  for (const phone of [amaras, halimas]) {
    await phone.getByRole('heading', { name: 'Order for Friday' }).waitFor();
    const message = phone.getByRole('heading', { name: 'Order for Friday' }).locator('..');
    await phone.getByLabel('Expand rich image').waitFor();
    // Empty cells contain a zero-width space.
    const words = (await message.innerText()).split(/[\s\u200B]*\n[\s\u200B]*/).filter(Boolean);
    // One entry for each line: the bold and plain words share one, while a list number stands
    // apart from its item. The table's empty cells leave only blank pieces, which the filter
    // drops.
    assert.deepEqual(words, [
      'Order for Friday',
      'Two bundles of aso-oke',
      'Friday is fine',
      '1.',
      'Cut',
      '2.',
      'Stitch',
      'Price',
      '₦28,500',
    ]);
    await picture(phone, phone === amaras ? 'sent' : 'received-360');
  }

  await press(halimas, 'Show rich text formatting');
  const answer = textOf(editorOf(halimas));
  await answer.waitFor();
  await answer.tap();
  await pressTool(halimas, answer, 'Italic');
  await answer.pressSequentially('Thank you');
  await press(halimas, 'Send message');
  await amaras.getByText('Thank you', { exact: true }).last().waitFor();
  // Last, as the browser takes a tap right after it for the end of the scrolling.
  await scrollTable(halimas);
});

/** There and back, which must not start a reply. */
async function scrollTable(phone: Page): Promise<void> {
  const price = phone.getByText('Price', { exact: true });
  await price.scrollIntoViewIfNeeded();
  const cell = await price.elementHandle();
  // Measured after the scrolling into view, as both the finger's height and the comparison below
  // rest on this position.
  const { x: start = 0, y = 0 } = (await cell?.boundingBox()) ?? {};
  const finger = await fingerOn(phone);
  const drag = async (from: number, to: number) => {
    await finger.down(from, y);
    // Eight even steps: from 200 to 40 the finger passes 180, 160 and so on, as a single jump
    // would not look like a drag.
    for (let step = 1; step <= 8; step++) await finger.move(from + ((to - from) * step) / 8, y);
    await finger.up();
  };
  await drag(200, 40);
  // Waits until the cell lies further left than at the start, which proves that the table moved.
  // If the cell were missing, the comparison would be with NaN, which is never smaller, and the
  // wait would go on.
  await phone.waitForFunction(([shown, x]) => Number(shown?.getBoundingClientRect().x) < x, [
    cell,
    start,
  ] as const);
  await drag(40, 200);
  assert.equal(await phone.getByText(/^Replying to/).count(), 0);
}

test('a draft with a picture is there after a restart', async () => {
  const phone = await openPhoneWithContacts(app, amara, [halima]);
  await openChat(phone, 'Halima Sani');
  await press(phone, 'Show rich text formatting');
  await textOf(editorOf(phone)).waitFor();
  await addPicture(phone, 'Insert inline image');
  const shown = editorOf(phone).locator('img[src^="data:image/webp"]');
  await shown.waitFor();
  // The two ids are sorted before they are joined, so the chat has the same name whichever of the
  // two is writing: "b" and "a" give "a_b".
  const chat = [amara.id, halima.id].sort().join('_');
  const draftKey = `orvanta:chat:rich-draft:v1:${amara.id}:${chat}`;
  // The picture shows in the editor before the draft is stored. Reloading without this wait could
  // lose it.
  await untilRemembered(phone, draftKey, 'data:image/webp');
  await phone.reload();
  await press(phone, /Halima Sani/);
  await shown.waitFor();
  await press(phone, 'Send message');
  // The chat still holds the picture from the first test, whose message is told apart by its
  // heading.
  const sent = phone
    .getByRole('group')
    .filter({ has: phone.getByLabel('Expand rich image'), hasNotText: 'Order for Friday' });
  // Opens the message's actions with the keyboard alone, from the focused message.
  await sent.focus();
  await phone.keyboard.press('Enter');
  await press(phone, 'Reply');
  await phone.getByText('Replying to yourself').waitFor();
  // The editor for formatting had only come with the picture.
  await write(phone, 'Like this one');
  await phone.getByText('📷 Image', { exact: true }).waitFor();
});
