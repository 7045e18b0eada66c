/*
 * Measures how many kilobytes one short message costs the phone that sends it and the phone that
 * gets it, with 100 and with 1000 conversations. Each run signs up two new people, opens a phone
 * for each behind a meter of its own, and compares what the meters show before and after a
 * message. The phones find their server through an environment variable that all of them share, so
 * they have to be opened one after another.
 */
import { setTimeout } from 'node:timers/promises';

import { startOwnServer } from '@/backend/testing/ownServer';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';
import type { Row, Rows } from './measure';
import { meter } from './setup/meter';
import { loadApp, type Phone } from './setup/phones';

/** Opens the list of conversations, and a chat in front of it if there is one to open. */
async function openPhone(person: Person, server: string, other?: Person) {
  const { address, bytes } = await meter(server);
  process.env.TEST_SERVER_ADDRESS = address;
  const app = await loadApp(person);
  // Required here and not imported above, because an import would load the module before the
  // meter's address is set.
  const { conversationListOf } =
    require('@/areas/conversations/conversationList') as typeof import('@/areas/conversations/conversationList');
  const { watchUnreadCount } =
    require('@/areas/conversations/unreadCount') as typeof import('@/areas/conversations/unreadCount');
  process.env.TEST_SERVER_ADDRESS = server;
  const list = conversationListOf(person.id);
  list.follow();
  watchUnreadCount(person.id, () => {});
  if (other) list.pause();
  const conversation = { ovUserId: other?.id };
  const chat = other && app.openChat({ me: person.id, conversation });
  return { app, bytes, chat };
}

type Chat = ReturnType<Phone['openChat']>;

async function write(app: Phone, chat: Chat, text: string): Promise<void> {
  app.handleTextChange(chat, text);
  await app.sendText(chat);
}

const timeToSettle = 2500;
const turns = 5;

/** The kilobytes that a short message costs its sender and its receiver. */
async function costOfMessage(server: string, conversations: number, isReceiverInChat: boolean) {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  for (const { id, client } of [ann, bob]) {
    await client.rpc('connect_with_many', { p_person: id, p_count: conversations }).throwOnError();
  }
  // Opening both phones at once could load one of them with the other's meter in the environment.
  const { app, chat, ...sender } = await openPhone(ann, server, bob);
  const receiver = await openPhone(bob, server, isReceiverInChat ? ann : undefined);
  if (!chat) throw new Error('The sender has a chat open.');
  await setTimeout(timeToSettle);
  // Sent before the counting starts, so that the single cost of the key stays out of the result.
  await write(app, chat, 'The first message also makes the key.');
  await setTimeout(timeToSettle);

  // The phones also ask for other things now and then, so the lowest of several turns counts.
  let [sent, received] = [Infinity, Infinity];
  for (let turn = 0; turn < turns; turn++) {
    const before = [sender.bytes(), receiver.bytes()] as const;
    await write(app, chat, 'See you at six!');
    await setTimeout(timeToSettle);
    // If the turns cost 5000, 3000 and 3100 bytes, 3000 is kept.
    sent = Math.min(sent, sender.bytes() - before[0]);
    received = Math.min(received, receiver.bytes() - before[1]);
  }
  return { sent: sent / 1024, received: received / 1024 };
}

export const rows: Rows = async () => {
  const { address, stop } = await startOwnServer();
  process.env.TEST_SERVER_ADDRESS = address;
  const measured: Row[] = [];
  const add = (what: string, ratio: number, limit: number) =>
    measured.push({ what, comparedWith: 'a kilobyte', ratio, limit });
  for (const count of [100, 1000]) {
    const { sent, received } = await costOfMessage(address, count, true);
    // Only the receiver's side differs from the run before, so what was sent is not reported
    // again.
    const listed = await costOfMessage(address, count, false);
    add(`Bytes for a message sent, with ${count} conversations`, sent, 4);
    add(`Bytes for one received in the open chat, with ${count} conversations`, received, 1.6);
    add(`Bytes for one received in the list, with ${count} conversations`, listed.received, 1.8);
  }
  stop();
  return measured;
};
