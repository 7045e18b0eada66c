/*
 * Measures two costs of a chat as ratios: opening one with 10,000 stored messages against reading
 * and parsing its newest page, and sending between two phones against a bare insert with its
 * change feed. The opening part runs first, between `storeOnDisk` and the call that undoes it, and
 * the phones open only after that. Both parts hand a measure and its base to `leastRatio`, which
 * runs them in turn and divides their lowest times. Slow setup therefore stays in outer functions,
 * while the returned or wrapped function holds the clock.
 */
import { randomUUID } from 'node:crypto';

import { openChat } from '@/areas/chat';
import { upsertLocalMessages } from '@/areas/messages/localMessages';
import { keyValue } from '@/platform/storage/keyValue';
import { leastRatio, type Rows } from './measure';
import { storeOnDisk } from './setup/phoneStorage';
import { openTwoPhones, type Phone } from './setup/phones';
import { rest, sending } from './setup/sending';

/** From inserting a row until the other client hears of it. */
async function inserting({ id, client }: Phone, bob: Phone) {
  // `single` fails unless exactly one row comes back, so Ann must see one conversation by now.
  const { data } = await client.from('ov_conversations').select('id').single().throwOnError();
  const filter = `conversation_id=eq.${data?.id}`;
  const changeFilter = { event: 'INSERT', schema: 'public', table: 'ov_messages', filter } as const;
  // The channel is subscribed once, but each turn puts its own resolver here. The handler calls
  // through this variable and so reaches the latest one.
  let onInsert = () => {};
  // An insert made before the subscription stands might go unreported, and its turn would then
  // wait forever.
  await new Promise<void>((resolve) => {
    bob.client
      .channel('bare')
      .on('postgres_changes', changeFilter, () => onInsert())
      .subscribe((status) => status === 'SUBSCRIBED' && resolve());
  });
  return async () => {
    await rest();
    const row = { conversation_id: data?.id, sender_user_id: id, encrypted_text: 'x'.repeat(400) };
    const start = performance.now();
    // The resolver has to be in place before the insert goes out, because the change can arrive
    // earlier than the insert's response. The clock stops when both are there.
    const arrival = new Promise<void>((resolve) => {
      onInsert = resolve;
    });
    await Promise.all([client.from('ov_messages').insert(row).throwOnError(), arrival]);
    return performance.now() - start;
  };
}

const me = randomUUID();

/** A person with so many messages on this phone. */
async function saveMessages(count: number): Promise<{ ovUserId: string; name: string }> {
  const ovUserId = randomUUID();
  // Sorting gives the same name whichever of the two ids comes first. `readingPage` builds its
  // storage key from it.
  const name = [me, ovUserId].sort().join('_');
  const text = 'A sentence as people write them to each other.';
  const messages = Array.from({ length: count }, (_, ts) => ({
    localId: randomUUID(),
    senderOvUserId: ts % 2 ? me : ovUserId,
    ts: ts + 1,
    type: 'rich_text',
    status: 'read' as const,
    text,
    plainText: text,
    richDocument: {
      type: 'doc',
      content: [{ type: 'paragraph', content: [{ type: 'text', text }] }],
    },
    encryptedText: 'x'.repeat(400),
    metadata: { key_version: 2, content_type: 'rich_document', content_version: 1 },
  }));
  await upsertLocalMessages(me, name, messages);
  return { ovUserId, name };
}

/** Makes the next opening read from storage, as after a restart. */
async function forget(): Promise<void> {
  for (const other of ['x', 'y', 'z']) await upsertLocalMessages(me, other, [{ id: 'any' }]);
}

async function opening(ovUserId: string): Promise<number> {
  await forget();
  const start = performance.now();
  const chat = openChat({ me, conversation: { ovUserId } });
  // Resolves at the first state that holds messages; later changes call `resolve` again without
  // effect. Closing comes after the time is taken.
  await new Promise<void>((resolve) => {
    chat.store.subscribe(({ messages }) => messages.length && resolve());
  });
  const time = performance.now() - start;
  chat.close();
  return time;
}

async function readingPage(name: string): Promise<number> {
  const start = performance.now();
  JSON.parse((await keyValue.get(`orvanta:chat:messages:newest:v1:${me}:${name}`)) ?? '');
  return performance.now() - start;
}

export const rows: Rows = async () => {
  const removeStorage = storeOnDisk();
  const { ovUserId, name } = await saveMessages(10_000);
  const openingRatio = await leastRatio(
    () => opening(ovUserId),
    () => readingPage(name),
  );
  removeStorage();

  const { ann, bob, close } = await openTwoPhones();
  const from = ann.openChat({ me: ann.id, conversation: { ovUserId: bob.id } });
  const to = bob.openChat({ me: bob.id, conversation: { ovUserId: ann.id } });
  const send = sending(ann, from, to);
  // This send is not measured and goes before `inserting`, which looks up the conversation's row.
  await send();
  const ratio = await leastRatio(send, await inserting(ann, bob));
  for (const chat of [from, to]) chat.close();
  await rest();
  close();
  return [
    {
      what: 'From the press on "send" to the words on the other phone',
      comparedWith: 'the bare insert and its change feed',
      ratio,
      limit: 2,
    },
    {
      what: 'Opening a chat with 10,000 stored messages',
      comparedWith: 'reading and parsing its newest page',
      ratio: openingRatio,
      limit: 2,
    },
  ];
};
