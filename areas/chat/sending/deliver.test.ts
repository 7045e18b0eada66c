/*
 * Runs deliverMessage against real local storage and a real key ring, with the server call and the
 * push replaced by mocks. The tests read the outcome from the stored messages and from the calls
 * that the mocks received. They share the module's state: the first test signs the user in, and
 * the later ones need that to reach the mocked server.
 */
import { loadLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { generateGroupKey } from '@/base/crypto';
import { useAppStore } from '@/store/appStore';
import type { ChatRef } from '../chat.types';
import { addKey, openKeyRing } from '../keys/keyRing';
import { deliverMessage } from './deliver';
import { findUnsent } from './outbox';
import { pushWithRetries } from './push';
import type { SealedMessage } from './sealMessage';
import { transmit } from './transmit';

jest.mock('../sounds/sounds');
// Fetches nothing, so each test that sends puts its key into the ring first.
jest.mock('../keys/resolveKey', () => ({ resolveKey: async () => {} }));
// Keeps the preview of the sealed message, as a stored preview on a sent message marks a push that
// is still due.
jest.mock('./transmit', () => ({
  transmit: jest.fn(async (_: ChatRef, message: LocalMessage, sealed: SealedMessage) => ({
    ...message,
    encryptedPreview: sealed.encryptedPreview,
    encryptionKeyVersion: sealed.encryptionKeyVersion,
    status: 'sent',
  })),
}));
jest.mock('./push', () => ({ pushWithRetries: jest.fn() }));

const me = '11111111-1111-4111-8111-111111111111';
/**
 * Each test takes a conversation of its own, because queues, waits and running deliveries are kept
 * by conversation or message id for as long as the module lives.
 */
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
  // The push stays open until take() is called, which holds the message between "sent" and
  // "announced".
  jest.mocked(pushWithRetries).mockReturnValue(taken);
  const stored = () => loadLocalMessages(me, 'choir');

  expect(await deliverMessage(chat, message)).toBe(true);
  expect(await stored()).toMatchObject([{ status: 'sent', encryptedPreview: expect.any(String) }]);
  // A sent message keeps its entry among the deliveries, so this call gets the first promise back
  // and starts no second push.
  await deliverMessage(chat, message);
  take();
  // Clearing the preview isn't awaited by deliverMessage, so the test lets that work finish before
  // it reads again.
  await new Promise((resolve) => setTimeout(resolve));
  expect(await stored()).toMatchObject([{ status: 'sent', encryptedPreview: null }]);
  expect(pushWithRetries).toHaveBeenCalledTimes(1);
});

test('what was encrypted before somebody joined goes out with the key that he has', async () => {
  const band = { ...chat, conversationId: 'band' };
  // The ring has version 2 only, while the message carries a cipher of version 1. It has to be
  // sealed anew to go out.
  addKey(await openKeyRing(band), 2, generateGroupKey());
  const sealed = { encryptedText: 'OV2.a.b', encryptionKeyVersion: 1 };
  const written = { ...message, ...sealed, id: 'n', conversationId: 'band' };
  expect(await deliverMessage(band, written)).toBe(true);
  const [sent] = await loadLocalMessages(me, 'band');
  expect(sent).toMatchObject({ status: 'sent', encryptionKeyVersion: 2 });
});

test('where one message gets no answer those behind it wait at once, and keep their order', async () => {
  const trio = { ...chat, conversationId: 'trio' };
  addKey(await openKeyRing(trio), 1, generateGroupKey());
  const messages = [1, 2, 3].map((ts) => ({
    ...message,
    id: `t${ts}`,
    conversationId: 'trio',
    ts,
  }));
  // Only the first call fails. All three deliveries start before it does, so t2 and t3 notice that
  // the count of waits has changed and are queued without reaching transmit. That is why t1
  // appears twice among the calls below, and the others once.
  jest.mocked(transmit).mockClear().mockRejectedValueOnce(new Error('The request timed out'));
  expect(await Promise.all(messages.map((one) => deliverMessage(trio, one)))).toEqual(
    messages.map(() => false),
  );
  const stored = await loadLocalMessages(me, 'trio');
  expect(stored.map(({ status }) => status)).toEqual(['queued', 'queued', 'queued']);
  await Promise.all(stored.map((one) => deliverMessage(trio, one)));
  expect(jest.mocked(transmit).mock.calls.map(([, { id }]) => id)).toEqual([
    't1',
    't1',
    't2',
    't3',
  ]);
});

test('a message at which the server always fails makes way for those behind it', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const quartet = { ...chat, conversationId: 'quartet' };
  addKey(await openKeyRing(quartet), 1, generateGroupKey());
  const messages = [1, 2].map((ts) => ({
    ...message,
    id: `q${ts}`,
    conversationId: 'quartet',
    ts,
  }));
  // Kept to answer for q2, and to be put back at the end, since a replaced implementation would
  // last into the next tests.
  const answer = jest.mocked(transmit).getMockImplementation()!;
  jest.mocked(transmit).mockImplementation(async (ref, one, sealed) => {
    if (one.id === 'q1') throw { message: '<html>Internal Server Error</html>' };
    return answer(ref, one, sealed);
  });
  const statuses = async () => {
    await Promise.all(messages.map((one) => deliverMessage(quartet, one)));
    const stored = await loadLocalMessages(me, 'quartet');
    // Sorted by id, because a failed message gets a later time and would move behind q2.
    return stored.map(({ id, status }) => `${id} ${status}`).sort();
  };
  // Each new message is another try for those before it.
  for (let tries = 1; tries <= 11; tries++) {
    // Ten faults alone aren't enough: the tenth and eleventh tries come within leastWait, 9 * 6000
    // = 54,000 ms, so q1 stays queued and q2 waits behind it.
    expect(await statuses()).toEqual(['q1 queued', 'q2 queued']);
  }
  const now = Date.now();
  // 60,000 ms later both limits are passed. q1 fails, which doesn't count as a wait, so q2 goes
  // out in the same round.
  jest.spyOn(Date, 'now').mockImplementation(() => now + 60_000);
  expect(await statuses()).toEqual(['q1 failed', 'q2 sent']);
  jest.mocked(Date.now).mockRestore();
  jest.mocked(transmit).mockImplementation(answer);
});

test('a message waits while the members of its group, and with them its key, change again and again', async () => {
  const quintet = { ...chat, conversationId: 'quintet' };
  addKey(await openKeyRing(quintet), 1, generateGroupKey());
  const retired = { code: '55000', message: 'The members of this group have changed' };
  // One delivery uses up both refusals: the first makes it seal again with the newest key, the
  // second puts the message in the queue.
  jest.mocked(transmit).mockRejectedValueOnce(retired).mockRejectedValueOnce(retired);
  const written = { ...message, id: 'k', conversationId: 'quintet' };
  expect(await deliverMessage(quintet, written)).toBe(false);
  expect(await deliverMessage(quintet, { ...written, status: 'queued' })).toBe(true);
});

test('a photo whose upload ended with the app has failed, so that people can retry', async () => {
  jest.mocked(transmit).mockClear();
  const photo = { ...message, id: 'photo', conversationId: 'duo', type: 'image', plainText: '' };
  // No key is added here, as a missing upload is noticed before anything is sealed.
  await deliverMessage({ ...chat, conversationId: 'duo' }, photo);
  const [failed] = await loadLocalMessages(me, 'duo');
  expect(failed?.status).toBe('failed');
  // It says so where people look, not among what was written long ago.
  expect(failed?.ts).toBeGreaterThan(Date.now() - 60_000);
  expect(transmit).not.toHaveBeenCalled();
});

test('others are told of a message though its answer got lost and the change feed came first', async () => {
  const pair = { ...chat, conversationId: 'pair' };
  addKey(await openKeyRing(pair), 1, generateGroupKey());
  const written = { ...message, id: 'lost', conversationId: 'pair' };
  jest.mocked(transmit).mockRejectedValueOnce(new Error('The request timed out'));
  expect(await deliverMessage(pair, written)).toBe(false);
  // This copy has no preview. The one stored when the message was queued has to survive the
  // update, or findUnsent would see nothing left to announce.
  await upsertLocalMessages(me, 'pair', [{ ...written, status: 'sent' }]);
  const [waiting] = findUnsent(me, await loadLocalMessages(me, 'pair'));
  jest.mocked(pushWithRetries).mockClear().mockResolvedValue();
  if (waiting) await deliverMessage(pair, waiting);
  expect(pushWithRetries).toHaveBeenCalledTimes(1);
});
