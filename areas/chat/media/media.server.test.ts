import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import type { ChatSession } from '..';

const loadPhone = () => ({
  ...(require('..') as typeof import('..')),
  ...(require('../messages/savedMessages') as typeof import('../messages/savedMessages')),
  ...(require('../sending/sendMedia') as typeof import('../sending/sendMedia')),
  ...(require('./mediaSource') as typeof import('./mediaSource')),
  ...(require('@/server/client') as typeof import('@/server/client')),
  ...(require('../keys/envelopes') as typeof import('../keys/envelopes')),
});

const ends: (() => void)[] = [];

async function openPhone(person: Person) {
  const app = await createPhone(person, loadPhone);
  await app.registerThisPhone();
  ends.push(() => void app.supabase.realtime.disconnect());
  return {
    ...app,
    chatWith(other: Person): ChatSession {
      const chat = app.openChat({ me: person.id, conversation: { ovUserId: other.id } });
      ends.unshift(chat.close);
      return chat;
    },
  };
}

afterAll(() => {
  for (const end of ends) end();
});

const photo = { uri: 'data:image/png,bundles', name: 'Bundles.JPG', mimeType: 'image/png' };
const words = 'Both bundles came in today';

test('a photo arrives with its caption, which nobody else can read, and can be saved', async () => {
  const [ann, bob, eve] = await Promise.all(['Ann', 'Bob', 'Eve'].map(signUpPerson));
  if (!ann || !bob || !eve) throw new Error('Nobody signed up.');
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = await Promise.all([ann, bob].map(openPhone));
  if (!anns || !bobs) throw new Error('No phone is open.');
  const chat = anns.chatWith(bob);
  const received = bobs.chatWith(ann);

  expect(await anns.sendMedia(chat, photo, 'image', words)).toBe(true);
  await until(received, ({ messages }) => messages.length === 1);
  const [message] = received.store.getState().messages;
  expect(message).toMatchObject({ type: 'image', text: words, mediaName: photo.name });
  const address = bobs.resolveMediaUri(message ?? {}, true) ?? '';
  expect(address).toMatch(/\.png$/);
  expect(await (await fetch(address)).text()).toBe('bundles');

  await until(chat, ({ messages }) => messages[0]?.status !== 'sending');
  const { data: rows } = await ann.client.from('ov_messages').select('*');
  expect(JSON.stringify(rows)).not.toContain(words);
  const described = (person: Person) => person.client.from('ov_attachments').select('size_bytes');
  expect([(await described(bob)).data, (await described(eve)).data]).toEqual([
    [{ size_bytes: null }],
    [],
  ]);

  await bobs.saveMessages(received, received.store.getState().messages);
  expect(await bobs.findSavedMessages(received)).toMatchObject([{ text: words }]);
  const saved = await bob.client.from('saved_messages').select('*');
  expect(saved.data).toHaveLength(1);
  expect(JSON.stringify(saved.data)).not.toContain(words);
  expect((await ann.client.from('saved_messages').select('*')).data).toEqual([]);
});
