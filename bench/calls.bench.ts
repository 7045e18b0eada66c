/*
 * Compares answering a call in the app with joining a room through the bare media client, each
 * time until the first person hears the second. Both sides use pages with the same artificial
 * microphone, and in both the first person is connected before the clock starts. The app makes a
 * new call in each round, while the bare pages join and leave the room of one call that stays
 * open.
 */
import { randomUUID } from 'node:crypto';
import type * as LiveKit from 'livekit-client';
import type { Page } from 'playwright-core';

import { askApi, runDevAction, signUpPerson } from '@/backend/testing/server';
import { hears, watchConnections } from '@/e2e/callDevices';
import { openPhoneWithContacts } from '@/e2e/chats';
import { type App, createPerson, press, runDevActionAt } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { openWebApp } from './setup/webApp';

declare global {
  interface Window {
    LivekitClient: typeof LiveKit;
    room: LiveKit.Room;
  }
}

/** Gives the page a microphone whose sound never pauses. */
async function prepareSound(page: Page): Promise<void> {
  await watchConnections(page);
  // The script runs at the start of each later page load, before the page's own scripts. A page
  // that is already open must be loaded again to get it.
  await page.addInitScript(() => {
    const context = new AudioContext();
    const tone = new OscillatorNode(context);
    tone.start();
    navigator.mediaDevices.getUserMedia = async () => {
      // Each request gets a stream of its own from the same tone, so a stream that is stopped at
      // the end of one call doesn't silence the next.
      const microphone = new MediaStreamAudioDestinationNode(context);
      tone.connect(microphone);
      return microphone.stream;
    };
  });
}

/** Waits until the page can receive sound. */
const isInRoom = (page: Page) =>
  page.waitForFunction(() =>
    window.connections.some(({ connectionState }) => connectionState === 'connected'),
  );

/** Two people, the first at her contacts. */
async function openPair(app: App) {
  const { address } = app;
  const [ann, bob] = [await createPerson(address, 'Ann'), await createPerson(address, 'Bob')];
  await runDevActionAt(address, 'people/connect', ann.id, bob.id);
  const open = async (person: typeof ann, contact: typeof ann) => {
    const page = await openPhoneWithContacts(app, person, [contact]);
    await prepareSound(page);
    // The contacts page was loaded before the sound was prepared.
    await page.reload();
    return page;
  };
  const [anns, bobs] = [await open(ann, bob), await open(bob, ann)];
  await press(anns, 'Manage Contacts');
  return { anns, bobs };
}

/** From pressing "Answer" until the caller hears something. */
async function answerTime(caller: Page, called: Page): Promise<number> {
  await press(caller, /Bob \+/);
  await press(caller, 'Audio');
  const answer = called.getByRole('button', { name: 'Answer', exact: true });
  await answer.waitFor();
  // With the caller already connected, the time covers only what follows the answer.
  await isInRoom(caller);
  // Listening begins before the press, and is awaited after it, so that an early sound isn't
  // missed.
  const sound = hears(caller);
  const pressed = await answer.evaluate((button) => {
    // The sum is a time that two pages can compare, as performance.now() alone counts from each
    // page's own start. A page opened at 1000 that shows 500 and one opened at 1200 that shows 300
    // both give 1500.
    const time = performance.timeOrigin + performance.now();
    (button as HTMLElement).click();
    return time;
  });
  const time = (await sound) - pressed;
  await press(caller, 'End call');
  await called.getByText('Call Ended').waitFor();
  // If the text were still there, the next round could take it for the end of its own call.
  await called.getByText('Call Ended').waitFor({ state: 'detached' });
  return time;
}

/** Tokens of two people for a call that goes on, as they are worth nothing after it. */
async function openCall(): Promise<string[]> {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  // One id names both the call and its room, and the tokens are asked for that room.
  const room = randomUUID();
  const people = { caller_user_id: ann.id, receiver_user_id: bob.id, to_name: 'Bob' };
  const call = { call_id: room, room_name: room, call_type: 'audio', ...people };
  await ann.client.from('ov_calls').insert(call).throwOnError();
  const answer = { p_call_id: room, p_receiver_uid: bob.id };
  await bob.client.rpc('ov_answer_call', answer).throwOnError();
  const tokenOf = async ({ token }: typeof ann) =>
    (await askApi('/token', { token, body: { roomName: room } })).reply.token as string;
  return [await tokenOf(ann), await tokenOf(bob)];
}

/** The same for two pages with nothing but the media client. */
async function bareClients(app: App, [anns, bobs]: string[]) {
  const open = async () => {
    const page = await (await app.browser.newContext()).newPage();
    await prepareSound(page);
    await page.goto(`${app.address}/dev/panels`);
    // Added after the page has loaded, since a navigation would drop it. It provides the
    // LivekitClient that join uses.
    await page.addScriptTag({ path: require.resolve('livekit-client') });
    return page;
  };
  const join = (page: Page, token?: string) =>
    page.evaluate(
      async ([address, ownToken]) => {
        // Taken before connecting, though returned only once the microphone is on, so the measured
        // time includes the whole joining.
        const time = performance.timeOrigin + performance.now();
        window.room = new window.LivekitClient.Room({ singlePeerConnection: false });
        window.room.on('trackSubscribed', (track) => track.attach());
        await window.room.connect(address, ownToken);
        await window.room.localParticipant.setMicrophoneEnabled(true);
        return time;
      },
      [app.address, token ?? ''] as const,
    );
  const [ann, bob] = [await open(), await open()];
  return async () => {
    await join(ann, anns);
    await isInRoom(ann);
    const sound = hears(ann);
    const joined = await join(bob, bobs);
    const time = (await sound) - joined;
    // Both leave, so that the next round connects anew with the same tokens.
    await Promise.all([ann, bob].map((page) => page.evaluate(() => window.room.disconnect())));
    return time;
  };
}

export const rows: Rows = async () => {
  const app = await openWebApp();
  // Set before openCall, whose helpers are handed no address, unlike those of openPair.
  process.env.TEST_SERVER_ADDRESS = app.address;
  const { anns, bobs } = await openPair(app);
  const bare = await bareClients(app, await openCall());
  const ratio = await leastRatio(() => answerTime(anns, bobs), bare);
  await app.close();
  return [
    {
      what: 'From the press on "Answer" to the first sound on the other phone',
      comparedWith: 'joining a room with the bare media client',
      ratio,
      limit: 1.5,
    },
  ];
};
