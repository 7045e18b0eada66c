/*
 * Drives conversations through real browser pages, with one page per phone, and checks what each
 * person gets to see. The tests share one started app and the two people its setup creates, so
 * messages of an earlier test may still be in their conversation, and every test therefore looks
 * for texts of its own. An action on one page is followed by a wait on the other, which makes the
 * pages prove delivery to each other. The tests cover a dropped connection, a crash while sending,
 * a second phone, a long history kept on the phone, and a group.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import {
  createContacts,
  field,
  foundGroup,
  hold,
  message,
  openChat,
  openPhoneWithContacts,
  write,
} from './chats';
import {
  createPerson,
  openPhone,
  picturesOf,
  press,
  runDevActionAt,
  type SeededPerson,
  until,
  untilRemembered,
} from './phone';

/**
 * Both are assigned in the setup callback below, so they may be read inside tests but not while
 * the module loads.
 */
let amara: SeededPerson;
let halima: SeededPerson;

const app = startApp(async (address) => {
  [amara, halima] = await createContacts(address, 'Amara Nwosu', 'Halima Sani');
});
const picture = picturesOf('chat');

/**
 * The phone knows the other person as its one contact, which is what lets openChat find them by
 * name.
 */
const openPhoneOf = (person: SeededPerson, contact: SeededPerson, width = 412) =>
  openPhoneWithContacts(app, person, [contact], { width });

test('two people write, answer, lose the network and close the app while it sends', async () => {
  const amaras = await openPhoneOf(amara, halima);
  const halimas = await openPhoneOf(halima, amara, 360);
  // Collected from before the chats open, so that a complaint about a sound at any later step is
  // caught. The list has to be still empty once messages have gone both ways.
  const missingSounds: string[] = [];
  halimas.on('console', (line) => {
    if (line.text().startsWith('[ChatSounds]')) missingSounds.push(line.text());
  });
  await openChat(amaras, 'Halima Sani');
  await openChat(halimas, 'Amara Nwosu');
  await amaras.getByText('No messages yet').waitFor();
  await picture(amaras, 'empty');
  // The Dashboard is still there, but neither the keyboard nor a screen reader comes to it.
  assert.equal(await amaras.getByRole('button', { name: 'Manage Contacts' }).count(), 0);

  // Typed key by key rather than filled in one go, as a person would, while the other phone waits
  // for the sign of it.
  await field(halimas).pressSequentially('The aso-oke came in today');
  await amaras.getByText('typing...').waitFor();
  await picture(amaras, 'typing');
  // Shift+Enter breaks the line and Enter alone sends. The message is then looked up with a space
  // in place of the break, because Playwright collapses white space when it matches text, even
  // with exact.
  await field(halimas).press('Shift+Enter');
  await field(halimas).pressSequentially('Both bundles.');
  await field(halimas).press('Enter');
  await message(amaras, 'The aso-oke came in today Both bundles.').waitFor();
  // Amara has the chat open, so the message counts as read without any action of hers.
  await halimas.getByLabel('Read', { exact: true }).waitFor();
  assert.equal(await field(halimas).inputValue(), '');

  await hold(message(amaras, 'The aso-oke came in today Both bundles.'));
  await picture(amaras, 'actions');
  await press(amaras, 'Reply');
  await amaras.getByText('Replying to Halima Sani').waitFor();
  await field(amaras).fill('How much is left to pay?');
  await picture(amaras, 'reply');
  await press(amaras, 'Send message');
  await message(halimas, 'How much is left to pay?').waitFor();
  // The live region is what a screen reader speaks, so the text there has to name the sender as
  // well.
  const news = halimas.locator('[aria-live]', { hasText: 'Amara Nwosu: How much is left to pay?' });
  await news.waitFor();
  // The answer carries along the text it replies to, so the first message is now found twice.
  assert.equal(await halimas.getByText('The aso-oke came in today Both bundles.').count(), 2);
  assert.deepEqual(missingSounds, []);
  await picture(halimas, 'answer-360');

  // Both messages have to wait: the second label, nth(1), exists only when two of them carry it.
  // After the connection returns, the first label going away means that no message is waiting any
  // more.
  await amaras.context().setOffline(true);
  await write(amaras, 'Musa will pick them up');
  await write(amaras, 'He drives the grey bus');
  const waiting = amaras.getByLabel('Waiting for a connection', { exact: true });
  await waiting.nth(1).waitFor();
  await picture(amaras, 'offline');
  await amaras.context().setOffline(false);
  await message(halimas, 'He drives the grey bus').waitFor();
  await waiting.first().waitFor({ state: 'detached' });

  // The request never leaves, and the app ends before it notices.
  const context = amaras.context();
  // The empty handler neither continues nor aborts the request. It stays pending, so the message
  // remains at "Sending" instead of turning into a failure.
  await context.route('**/rest/v1/ov_messages*', () => {});
  await write(amaras, 'Please wrap them separately');
  await amaras.getByLabel('Sending', { exact: true }).waitFor();
  // Messages are shown a moment before they are stored.
  const stored = `orvanta:chat:messages:v1:${amara.id}:${[amara.id, halima.id].sort().join('_')}`;
  // The crash has to come after this. A message that was shown but not yet stored would be lost
  // with the page, and the reopened app would have nothing to send. The two ids in the key are
  // sorted, so their order doesn't depend on who is asking.
  await untilRemembered(amaras, stored, 'Please wrap them separately');
  // Navigating to this address kills the page's process, so the app gets no chance to tidy up. The
  // navigation itself fails by that, hence the ignored rejection.
  await amaras.goto('chrome://crash').catch(() => {});
  await amaras.close();
  // The block belongs to the context, not to the crashed page. Left in place, it would also hold
  // up the new attempt.
  await context.unrouteAll();
  // A page in the same context finds the storage of the crashed one, as an app does that is
  // started again on the same phone.
  const reopened = await context.newPage();
  await reopened.goto(app.address);
  await reopened.getByRole('tab', { name: /^Chat/ }).tap();
  await press(reopened, /Halima Sani/);
  await message(halimas, 'Please wrap them separately').waitFor();
  // Leaving the chat and entering it again shows whether the message is there once, and not a
  // second time from the repeated sending.
  await press(halimas, 'Back');
  await press(halimas, /Amara Nwosu/);
  await message(halimas, 'Please wrap them separately').waitFor();
  assert.equal(await halimas.getByText('Please wrap them separately', { exact: true }).count(), 1);
  await picture(halimas, 'all-360');
});

test('a second phone of the same person reads on and writes', async () => {
  const first = await openPhoneOf(amara, halima);
  const halimas = await openPhoneOf(halima, amara);
  await openChat(first, 'Halima Sani');
  await openChat(halimas, 'Amara Nwosu');
  await write(first, 'Written on the first phone');
  await message(halimas, 'Written on the first phone').waitFor();

  // Opened after the first message was written, so it has to fetch that message rather than hear
  // of it live. The next two messages then test live delivery to both phones of one person.
  const second = await openPhoneOf(amara, halima);
  await openChat(second, 'Halima Sani');
  await message(second, 'Written on the first phone').waitFor();
  await write(halimas, 'For both phones');
  await Promise.all([first, second].map((phone) => message(phone, 'For both phones').waitFor()));
  await write(second, 'Written on the second phone');
  await Promise.all(
    [first, halimas].map((phone) => message(phone, 'Written on the second phone').waitFor()),
  );
  await picture(second, 'second-phone');
  const spoken = await spokenBy(second);
  // Positions in the spoken order, in the order of writing: something like 3, 5, 6 equals its
  // sorted copy, while 5, 3, 6 doesn't. The sort needs its comparison, as the default one compares
  // numbers as text and puts 10 before 9.
  const places = ['on the first phone', 'For both phones', 'on the second phone'].map((text) =>
    spoken.findIndex((label) => label.includes(text)),
  );
  assert.deepEqual(
    places,
    [...places].sort((one, other) => one - other),
  );
  // A text that isn't spoken gets -1, and -1, 5, 6 would pass as sorted, so this is checked on its
  // own.
  assert.ok(!places.includes(-1));
});

/** The labels of groups, such as messages, in the order in which screen readers go through them. */
async function spokenBy(phone: Page): Promise<string[]> {
  // The accessibility tree comes from the DevTools protocol, which ties this helper to Chromium.
  const devtools = await phone.context().newCDPSession(phone);
  const { nodes } = await devtools.send('Accessibility.getFullAXTree');
  // Walks depth first, a node before its children. An id without a node yields an empty list, so a
  // gap in the tree ends that branch instead of failing.
  const labelsIn = (id?: string): string[] => {
    const { role, name, childIds = [] } = nodes.find(({ nodeId }) => nodeId === id) ?? {};
    const own = role?.value === 'group' ? [String(name?.value)] : [];
    return [...own, ...childIds.flatMap(labelsIn)];
  };
  return labelsIn(nodes[0]?.nodeId);
}

test('a search leads thousands of messages back at once, and one press to the latest', async () => {
  // Counts from "Bundle 0" with ts 1 to "Bundle 4999" with ts 5000, so the number in a text also
  // tells its place in time.
  const kept = Array.from({ length: 5000 }, (_, ts) => {
    const text = `Bundle ${ts}`;
    return { id: text, senderOvUserId: halima.id, ts: ts + 1, text, plainText: text };
  });
  const name = `${amara.id}:${[amara.id, halima.id].sort().join('_')}`;
  const entries = { [`orvanta:chat:messages:v1:${name}`]: JSON.stringify(kept) };
  const phone = await openPhoneWithContacts(app, amara, [halima], { entries });
  await openChat(phone, 'Halima Sani');
  const search = async (text: string) => {
    await press(phone, 'Search in conversation');
    await phone.getByPlaceholder('Search in conversation...').fill(text);
  };
  // Lower case on purpose of the check: the stored text starts with a capital. The latest message
  // leaving the page shows that the list has moved far away from its end.
  await search('bundle 2500');
  await message(phone, 'Bundle 4999').waitFor({ state: 'detached' });
  await message(phone, 'Bundle 2500').tap();
  // The neighbour doesn't match "bundle 2500", so seeing it means that the conversation around the
  // match is there, not just the match.
  await message(phone, 'Bundle 2501').waitFor();
  await search('bundle');
  await press(phone, 'Next match');
  // Every message matches now, and the way from the middle to the start is long. The short timeout
  // is what holds the app to "at once".
  await message(phone, 'Bundle 1').waitFor({ timeout: 3000 });
  await until(
    async () => {
      // Being in the page isn't enough, as a row can be rendered outside the visible part. A
      // missing box counts as y 0, which fails the range and leads to another try.
      const { y = 0 } = (await message(phone, 'Bundle 1').boundingBox()) ?? {};
      return y > 100 && y < 800;
    },
    async () => 'The first match is out of view.',
  );
  const jump = phone.getByRole('button', { name: 'Jump to the latest message' });
  await jump.tap();
  await message(phone, 'Bundle 4999').waitFor();
  await jump.waitFor({ state: 'detached' });
});

test('three people write in a group', async () => {
  const tunde = await createPerson(app.address, 'Tunde Bello');
  // Tunde is connected to Amara, who founds the group, but this test doesn't connect him to
  // Halima. She still has to see his name beside his message.
  await runDevActionAt(app.address, 'people/connect', amara.id, tunde.id);
  const people = [amara, halima, tunde];
  // The phones open before the group is founded, because the group procedures are refused until a
  // person's phone has registered its key.
  const phones = await Promise.all(people.map((person) => openPhone(app, { person })));
  await foundGroup(app, 'Ikeja Runners', amara, halima, tunde);
  for (const phone of phones) {
    await phone.getByRole('tab', { name: /^Chat/ }).tap();
    await press(phone, /Ikeja Runners/);
    await phone.getByPlaceholder('Message…').waitFor();
  }
  const [amaras, halimas, tundes] = phones as [Page, Page, Page];
  await write(amaras, '5:30 at the gate');
  await Promise.all([halimas, tundes].map((phone) => message(phone, '5:30 at the gate').waitFor()));
  await write(tundes, 'I bring water');
  await message(halimas, 'I bring water').waitFor();
  await halimas.getByText('Tunde Bello', { exact: true }).waitFor();
  await amaras.getByLabel('Read', { exact: true }).waitFor();
  await picture(halimas, 'group');
});
