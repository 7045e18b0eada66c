import { loadLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { generateGroupKey } from '@/base/crypto';
import { useAppStore } from '@/store/appStore';
import type { ChatRef } from '../chat.types';
import { addKey, openKeyRing } from '../keys/keyRing';
import { deliverMessage } from './deliver';
import { pushWithRetries } from './push';

jest.mock('../sounds/sounds');
jest.mock('./transmit', () => ({
  transmit: async (_: ChatRef, message: LocalMessage) => ({ ...message, status: 'sent' }),
}));
jest.mock('./push', () => ({ pushWithRetries: jest.fn() }));

const me = '11111111-1111-4111-8111-111111111111';
const chat = { me, isGroup: true, conversationId: 'choir', contactUid: '' };
const message: LocalMessage = {
  id: 'm',
  conversationId: 'choir',
  senderOvUserId: me,
  ts: 1,
  status: 'sending',
  plainText: 'Hello',
};

test('an app that is closed before the push was taken finds that it is still to be sent', async () => {
  useAppStore.getState().setUser({ uid: me, ovUserId: me, apiSessionToken: 'token' });
  useAppStore.getState().setOnlineSessionState(me, 'token', false, true);
  addKey(await openKeyRing(chat), 1, generateGroupKey());
  let take = () => {};
  const taken = new Promise<void>((resolve) => {
    take = resolve;
  });
  jest.mocked(pushWithRetries).mockReturnValue(taken);
  const stored = () => loadLocalMessages(me, 'choir');

  expect(await deliverMessage(chat, message)).toBe(true);
  expect(await stored()).toMatchObject([{ status: 'sent', encryptedPreview: expect.any(String) }]);
  await deliverMessage(chat, message);
  take();
  await new Promise((resolve) => setTimeout(resolve));
  expect(await stored()).toMatchObject([{ status: 'sent', encryptedPreview: null }]);
  expect(pushWithRetries).toHaveBeenCalledTimes(1);
});

test('what was encrypted before somebody joined goes out with the key that he has', async () => {
  const band = { ...chat, conversationId: 'band' };
  addKey(await openKeyRing(band), 2, generateGroupKey());
  const sealed = { encryptedText: 'OV2.a.b', encryptionKeyVersion: 1 };
  const written = { ...message, ...sealed, id: 'n', conversationId: 'band' };
  expect(await deliverMessage(band, written)).toBe(true);
  const [sent] = await loadLocalMessages(me, 'band');
  expect(sent).toMatchObject({ status: 'sent', metadata: { key_version: 2 } });
});
