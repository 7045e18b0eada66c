/*
 * Checks against a test server that a backup includes messages its owner has not looked at. Ann's
 * phone sends 90 texts to Bob, whose phone makes a package without opening the chat. Bob's phone
 * is then put offline, and the next package has to say what it lacks.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';

/**
 * The modules are required when this is called, not when the test file loads.
 */
const loadPhone = () => ({
  ...(require('@/areas/chat') as typeof import('@/areas/chat')),
  ...(require('@/areas/chat/keys/envelopes') as typeof import('@/areas/chat/keys/envelopes')),
  ...(require('@/areas/messages/localMessages') as typeof import('@/areas/messages/localMessages')),
  ...(require('@/server/client') as typeof import('@/server/client')),
  ...(require('@/store/appStore') as typeof import('@/store/appStore')),
  ...(require('./createPackage') as typeof import('./createPackage')),
});

async function openPhone(person: Person) {
  const phone = await createPhone(person, loadPhone);
  await phone.registerThisPhone();
  return phone;
}

test('a backup has what has arrived in chats that nobody has opened, or says that it is missing', async () => {
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  const [anns, bobs] = [await openPhone(ann), await openPhone(bob)];
  const chat = anns.openChat({ me: ann.id, conversation: { ovUserId: bob.id } });
  const texts = Array.from({ length: 90 }, (_, index) => `Bundle ${index}`);
  for (const text of texts) {
    anns.handleTextChange(chat, text);
    await anns.sendText(chat);
  }
  // Bob's package is compared with 90 sent messages, so it must not be made while some are still
  // on their way.
  await until(chat, ({ messages }) => messages.every(({ status }) => status === 'sent'));
  chat.close();

  const { modules, missing } = await bobs.createPackage(bob.id, 'BKP-');
  // The arrays must agree in length and order too: one conversation, from "Bundle 0" to "Bundle
  // 89".
  expect(modules.localMessages?.items).toMatchObject([
    { messages: texts.map((text) => ({ text, status: 'sent' })) },
  ]);
  expect(missing).toBeUndefined();
  bobs.useAppStore.getState().setOnlineSessionState(bob.id, bob.token, false, false);
  expect((await bobs.createPackage(bob.id, 'BKP-')).missing).toContain('This phone was offline');
  for (const { supabase } of [anns, bobs]) void supabase.realtime.disconnect();
});
