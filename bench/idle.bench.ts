/*
 * Measures what the app costs while a list of conversations is merely open, and whether memory
 * grows as chats are opened. A phone with 100 conversations and 300 contacts is set beside one
 * with a single conversation and contact for traffic, and beside its own earlier state for memory.
 * The idle minute comes first, since looking into chats would cause traffic of its own.
 */
import type { Page } from 'playwright-core';

import { createHostedClient } from '@/backend/testing/server';
import { field, openPhoneWithContacts } from '@/e2e/chats';
import { type App, createPerson, press } from '@/e2e/phone';
import type { Rows } from './measure';
import { savedMessages } from './setup/savedMessages';
import { openWebApp } from './setup/webApp';

const messagesEach = 300;

/** A phone that shows a list of so many conversations. */
async function openList(app: App, conversations: number, contacts: number): Promise<Page> {
  process.env.TEST_SERVER_ADDRESS = app.address;
  const person = await createPerson(app.address, 'Ann');
  const counts = { p_count: contacts, p_conversations: conversations };
  const { data } = await createHostedClient(person.token)
    .rpc('connect_with_many', { p_person: person.id, ...counts })
    .throwOnError();
  // The full stop ends the number: a search for "Contact 1." doesn't find "Contact 10.".
  const people = (data as string[]).map((id, index) => ({
    id,
    name: `Contact ${index}.`,
    phone: `+23480${String(index).padStart(8, '0')}`,
  }));
  // Only the first `conversations` people get messages; the others are mere contacts. The full
  // list holds 100 times 300, or 30,000 messages.
  const entries = people
    .slice(0, conversations)
    .map(({ id }) => savedMessages(person.id, id, messagesEach));
  const phone = await openPhoneWithContacts(app, person, people, {
    entries: Object.assign({}, ...entries),
  });
  await phone.getByRole('tab', { name: /^Chat/ }).tap();
  return phone;
}

/** Requests and bytes of the page from now on. */
async function countTraffic(phone: Page) {
  // The listeners keep changing this one object, so a caller who wants a fixed result has to copy
  // it.
  const traffic = { requests: 0, bytes: 0 };
  // Frames of an open WebSocket are not reported as finished requests, so they are counted through
  // a devtools session.
  const devtools = await phone.context().newCDPSession(phone);
  await devtools.send('Network.enable');
  phone.on('requestfinished', async (request) => {
    traffic.requests += 1;
    // The sizes cover headers and bodies in both directions. They come later than the event, so
    // the request is counted first.
    const sizes = await request.sizes();
    traffic.bytes += Object.values(sizes).reduce((sum, size) => sum + size);
  });
  for (const event of ['webSocketFrameSent', 'webSocketFrameReceived'] as const) {
    devtools.on(`Network.${event}`, ({ response }) => {
      traffic.bytes += response.payloadData.length;
    });
  }
  return traffic;
}

const minute = 60_000;

async function idleMinute(phone: Page) {
  // The phone has told the server what it holds by then.
  await phone.waitForTimeout(minute + 10_000);
  const traffic = await countTraffic(phone);
  await phone.waitForTimeout(minute);
  // It goes on counting.
  return { ...traffic };
}

/** In bytes, without what nobody needs any more. */
async function memoryOf(phone: Page): Promise<number> {
  const devtools = await phone.context().newCDPSession(phone);
  // Gives work left over from the last screen time to end before the collection.
  await phone.waitForTimeout(2000);
  await devtools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devtools.send('Runtime.getHeapUsage');
  await devtools.detach();
  return usedSize;
}

/**
 * Needs the list on screen and returns to it, so that calls can follow one another. Searching
 * brings the contact into view however far down it is, and the message field shows that the chat
 * has opened.
 */
async function lookInto(phone: Page, index: number): Promise<void> {
  await phone.getByRole('textbox', { name: 'Search messages...' }).fill(`Contact ${index}.`);
  await press(phone, new RegExp(`Contact ${index}\\.`));
  await field(phone).waitFor();
  await press(phone, 'Back');
}

export const rows: Rows = async () => {
  const app = await openWebApp();
  const [full, small] = [await openList(app, 100, 300), await openList(app, 1, 1)];
  // Both phones idle at the same time, so the 130 seconds of waiting pass once instead of twice.
  const [idle, idleBase] = await Promise.all([idleMinute(full), idleMinute(small)]);

  await lookInto(full, 0);
  // Taken after one chat, so that what the first opening loads for good belongs to the base.
  const first = await memoryOf(full);
  // Contacts 1 to 99 follow contact 0, which makes 100 opened chats.
  for (let index = 1; index < 100; index++) await lookInto(full, index);
  const last = await memoryOf(full);

  await app.close();
  return [
    {
      what: `${idle.requests} requests in an idle minute of a list with 100 conversations and 300 contacts`,
      comparedWith: 'the three that say that the phone is in use',
      ratio: idle.requests / 3,
      limit: 6,
    },
    {
      what: 'Bytes in this minute',
      comparedWith: 'a kilobyte',
      ratio: idle.bytes / 1024,
      limit: 16,
    },
    {
      what: `${Math.round(idle.bytes / 1000)} kB in this minute`,
      comparedWith: 'one conversation and one contact',
      ratio: idle.bytes / idleBase.bytes,
      limit: 1.5,
    },
    {
      what: `${Math.round(last / 1e6)} MB of memory after 100 opened chats`,
      comparedWith: 'after one',
      ratio: last / first,
      limit: 1.3,
    },
  ];
};
