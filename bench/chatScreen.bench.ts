/*
 * Measures the chat screen in real pages: frame times while typing and scrolling against the same
 * page at rest, and the way of a message to another page against a bare insert. One web app serves
 * the whole run. The first pair of phones is used for typing, then sending, then scrolling, while
 * `bareInsert` opens a second pair because it leads its pages away from the chat. A third setup
 * holds the chat of photos. Times that span two pages are taken inside the pages, on a clock that
 * both share.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';

import { field, openChat, openPhoneWithContacts, write } from '@/e2e/chats';
import { type App, createPerson, runDevActionAt, type SeededPerson } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { frameTime } from './setup/frameTime';
import { savedMessages } from './setup/savedMessages';
import { scrolling } from './setup/scrolling';
import { storePhotos } from './setup/storePhotos';
import { openWebApp } from './setup/webApp';

const referenceOf = (me: string, other: string) => [me, other].sort().join('_');

/** Two people in a chat with each other. */
async function openPair(app: App, stored = 0) {
  // Only Ann's phone gets the stored messages. The pair is ready once a first message has gone
  // from her screen to Bob's, so the later measurements start with a conversation that works.
  const { address } = app;
  const people = [await createPerson(address, 'Ann'), await createPerson(address, 'Bob')];
  const [ann, bob] = people as [SeededPerson, SeededPerson];
  await runDevActionAt(address, 'people/connect', ann.id, bob.id);
  const entries = stored ? savedMessages(ann.id, bob.id, stored) : {};
  const anns = await openPhoneWithContacts(app, ann, [bob], { entries });
  const bobs = await openPhoneWithContacts(app, bob, [ann]);
  await openChat(anns, 'Bob');
  await openChat(bobs, 'Ann');
  await write(anns, 'Hello');
  // The text may stand in several places, and waiting on a locator that matches more than one
  // element fails. `last` narrows it to one.
  await bobs.getByText('Hello', { exact: true }).last().waitFor();
  return { ann, anns, bobs, bob };
}

/** A phone with a chat of this many photos, each of which is a file of its own on the server. */
async function openPictures(app: App, count: number): Promise<Page> {
  const { address } = app;
  const people = [await createPerson(address, 'Ann'), await createPerson(address, 'Bob')];
  const [ann, bob] = people as [SeededPerson, SeededPerson];
  await runDevActionAt(address, 'people/connect', ann.id, bob.id);
  // The folder is named after the sorted pair of ids, so it doesn't matter whose id is given
  // first.
  const folder = `chat-media/chat/${referenceOf(ann.id, bob.id)}/image`;
  const photos = await storePhotos(app, ann, folder, count);
  // Message number `index` shows photo number `index`, so there must be as many photos as
  // messages.
  const entries = savedMessages(ann.id, bob.id, count, (index) => ({
    type: 'image',
    mediaUrl: photos[index],
  }));
  const phone = await openPhoneWithContacts(app, ann, [bob], { entries });
  await openChat(phone, 'Bob');
  await phone.getByRole('button', { name: 'Open photo' }).first().waitFor();
  return phone;
}

/**
 * Fifteen characters at 80 ms each make about 1.2 seconds of typing per turn. The text stays in
 * the field and grows from turn to turn until `rows` empties it.
 */
const type = (page: Page) => () => field(page).pressSequentially('as people type ', { delay: 80 });

/** From pressing "send" until the message is on the other phone's screen. */
async function sendTime(from: Page, to: Page): Promise<number> {
  // A fresh id per turn can't be confused with a message from an earlier one.
  const text = randomUUID();
  await field(from).fill(text);
  // Not awaited yet: the promise must be pending while the other page sends.
  const arrival = to.evaluate(
    (wanted) =>
      new Promise<number>((resolve) => {
        // The observer looks only when the document changes, so it has to be there before the
        // message is. It stops after the first hit.
        new MutationObserver((_, observer) => {
          if (!document.body.textContent?.includes(wanted)) return;
          observer.disconnect();
          // `performance.now()` counts from the start of its own page. Adding `timeOrigin` makes
          // times from two pages comparable.
          resolve(performance.timeOrigin + performance.now());
        }).observe(document.body, { subtree: true, childList: true, characterData: true });
      }),
    text,
  );
  // The round trip returns after the page has run the earlier script, which proves that the
  // observer is set up before the press.
  await to.evaluate('"The observer is there."');
  // Reading the clock and clicking within the page keeps the test driver's own delay out of the
  // result.
  const press = await from.getByRole('button', { name: 'Send message' }).evaluate((button) => {
    const time = performance.timeOrigin + performance.now();
    (button as HTMLElement).click();
    return time;
  });
  return (await arrival) - press;
}

/** From inserting a row until another page hears of it. */
async function bareInsert(app: App) {
  const { address } = app;
  const { ann, anns, bob, bobs } = await openPair(app);
  // Leaving the chat screens keeps their work out of the base measurement.
  await Promise.all([anns, bobs].map((page) => page.goto(`${address}/dev/panels`)));
  const headers = { 'x-orvanta-session': ann.token, 'content-type': 'application/json' };
  const response = await fetch(`${address}/rest/v1/ov_conversations?select=id`, { headers });
  const [conversation] = (await response.json()) as { id: string }[];
  const row = { conversation_id: conversation?.id, sender_user_id: ann.id };
  const changeFilter = { event: 'INSERT', schema: 'public', table: 'ov_messages' };
  // Messages are arrays of join reference, reference, topic, event and payload. The session with
  // Bob's token is sent before the join.
  const session = [null, '0', 'phoenix', 'session', { token: bob.token }];
  const join = [
    '1',
    '1',
    'realtime:bare',
    'phx_join',
    { config: { postgres_changes: [changeFilter] } },
  ];
  await bobs.evaluate(
    (messages) =>
      new Promise<void>((resolve) => {
        const socket = new WebSocket(`ws://${location.host}/realtime/v1/websocket`);
        // Kept on `window` so that the scripts of later turns can reach the same socket.
        Object.assign(window, { socket });
        socket.onopen = () => messages.forEach((message) => socket.send(message));
        // Setup ends when a message containing "system" arrives; the first measured insert comes
        // after that.
        socket.onmessage = ({ data }) => String(data).includes('"system"') && resolve();
      }),
    [session, join].map((message) => JSON.stringify(message)),
  );
  return async () => {
    const arrival = bobs.evaluate(
      () =>
        new Promise<number>((resolve) => {
          // Each turn replaces the handler, so an arrival resolves the promise of the current
          // turn.
          (window as unknown as { socket: WebSocket }).socket.onmessage = ({ data }) =>
            String(data).includes('"INSERT"') &&
            resolve(performance.timeOrigin + performance.now());
        }),
    );
    await bobs.evaluate('"The listener is there."');
    const start = await anns.evaluate(
      async ([body, sent]) => {
        // Taken just before the request leaves. The response is awaited but doesn't count, since
        // the result is the arrival minus this time.
        const time = performance.timeOrigin + performance.now();
        await fetch('/rest/v1/ov_messages', { method: 'POST', headers: sent, body });
        return time;
      },
      [JSON.stringify({ ...row, encrypted_text: 'x'.repeat(400) }), headers] as const,
    );
    return (await arrival) - start;
  };
}

export const rows: Rows = async () => {
  const app = await openWebApp();
  const { anns, bobs } = await openPair(app, 10_000);
  // The same page with an action that does nothing, so the ratio shows what the action adds to a
  // frame.
  const atRest = () => frameTime(anns, async () => {});
  const comparedWith = 'one at rest';
  const typing = await leastRatio(() => frameTime(anns, type(anns)), atRest);
  // Removes what the typing turns have left, before sending begins.
  await field(anns).fill('');
  // The first pair stays open meanwhile, as sending alternates with this insert.
  const insert = await bareInsert(app);
  const sending = await leastRatio(() => sendTime(anns, bobs), insert);
  const scroll = await scrolling(anns);
  const scrolled = await leastRatio(() => frameTime(anns, scroll), atRest);

  const pictures = await openPictures(app, 500);
  const scrollPictures = await scrolling(pictures);
  const scrolledPictures = await leastRatio(
    () => frameTime(pictures, scrollPictures),
    () => frameTime(pictures, async () => {}),
  );

  await app.close();
  return [
    {
      what: 'A frame while typing in a chat of 10,000 messages',
      comparedWith,
      ratio: typing,
      limit: 1.1,
    },
    { what: 'A frame while scrolling through it', comparedWith, ratio: scrolled, limit: 1.1 },
    {
      what: 'A frame while scrolling through a chat of 500 photos',
      comparedWith,
      ratio: scrolledPictures,
      limit: 1.2,
    },
    {
      what: 'From the press on "send" in it to the words on the other screen',
      comparedWith: 'the bare insert and its change feed between two pages',
      ratio: sending,
      limit: 3,
    },
  ];
};
