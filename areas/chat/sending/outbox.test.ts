/*
 * Stores the same six messages in two conversations, runs the outbox briefly and compares the
 * order of its deliveries. With deliverMessage mocked, the stored statuses don't change.
 */
import { upsertLocalMessages } from '@/areas/messages/localMessages';
import { useAppStore } from '@/store/appStore';
import { deliverMessage } from './deliver';
import { noteUnsent, startOutbox } from './outbox';

jest.mock('./deliver', () => ({ deliverMessage: jest.fn() }));

const me = '11111111-1111-4111-8111-111111111111';

test('what has not gone out is sent in its order, and a conversation that waits holds up no other', async () => {
  useAppStore.getState().setUser({ uid: me, ovUserId: me, apiSessionToken: 'token' });
  useAppStore.getState().setOnlineSessionState(me, 'token', false, true);
  const text = { senderOvUserId: me, type: 'rich_text' };
  // Three of these are due: the sent one that still has its preview, the interrupted one and the
  // queued one. A failed message waits for its sender, and Bob's isn't this user's to send.
  const messages = [
    { ...text, id: 'announced', status: 'sent' as const },
    { ...text, id: 'not announced', status: 'sent' as const, encryptedPreview: 'OV2.a.b' },
    { ...text, id: 'interrupted', status: 'sending' as const },
    { ...text, id: 'failed', status: 'failed' as const },
    { ...text, id: 'waiting', status: 'queued' as const },
    { ...text, id: "Bob's", status: 'queued' as const, senderOvUserId: 'bob' },
  ].map((message, ts) => ({ ...message, ts }));
  for (const conversationId of ['stuck', 'free']) {
    await upsertLocalMessages(me, conversationId, messages);
    await noteUnsent({ me, conversationId, isGroup: true, contactUid: '' });
  }
  // False means that a message has to wait, so "stuck" ends after its first one while "free" goes
  // through all three.
  jest.mocked(deliverMessage).mockImplementation(async (chat) => chat.conversationId === 'free');
  const stop = startOutbox(me);
  // Far shorter than the 6000 ms between passes, so the calls come from one pass.
  await new Promise((resolve) => setTimeout(resolve, 20));
  stop();
  const sent = jest.mocked(deliverMessage).mock.calls;
  expect(sent.map(([chat, { id }]) => `${chat.conversationId}: ${id}`)).toEqual([
    'stuck: not announced',
    'free: not announced',
    'free: interrupted',
    'free: waiting',
  ]);
});
