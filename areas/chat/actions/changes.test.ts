/*
 * Checks how changes of messages get from the phone to the server, and what the phone keeps when
 * they don't. A message is put into the local store, `sendChange` takes its change, and
 * `sendChanges` sends what is still waiting, while spies decide whether the server refuses or the
 * phone is offline. Nothing here empties the store between cases, so they use ids of their own and
 * end with nothing waiting.
 */
import { unsendGroupMessage } from '@/areas/groups/groupService';
import { loadLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import * as server from '@/areas/messages/repositories/messagesRepository';
import * as access from '@/server/access';
import { sendChange, sendChanges } from './changes';

jest.mock('@/areas/groups/groupService');

const me = '11111111-1111-4111-8111-111111111111';
const conversationId = `${me}_22222222-2222-4222-8222-222222222222`;
const chat = { me, conversationId, isGroup: false, contactUid: '' };

const patch = jest.spyOn(server, 'updateMessagePatch');
const isOnline = jest.spyOn(access, 'hasOnlineAccess');

beforeEach(() => {
  // This forgets the calls but not the behaviour, so the answers are set again below. Otherwise
  // the refusal of one case would last into the next.
  jest.clearAllMocks();
  isOnline.mockReturnValue(true);
  patch.mockResolvedValue();
  jest.spyOn(console, 'warn').mockImplementation();
});

/** A message as the phone shows it after the change. */
async function store(message: MessageInput): Promise<LocalMessage> {
  await upsertLocalMessages(me, conversationId, [
    { sender: me, ts: 1, status: 'sent', ...message },
  ]);
  return findMessage(String(message.id));
}

async function findMessage(id: string): Promise<LocalMessage> {
  const messages = await loadLocalMessages(me, conversationId);
  return messages.find((message) => message.id === id) as LocalMessage;
}

test('what the server refuses is undone on the phone', async () => {
  patch.mockRejectedValue({ code: '42501', message: 'Not yours' });
  // Stored as already deleted, since `sendChange` expects the phone to show the change before it
  // is sent.
  const message = await store({ id: 'refused', text: '', deleted: true, editedAt: 5 });
  const before = { text: 'Six at the gate', deleted: false, editedAt: null };
  await expect(sendChange(chat, message, { patch: {}, before })).rejects.toMatchObject({
    message: 'Not yours',
  });
  expect(await findMessage('refused')).toMatchObject(before);
  // True, because a refused change is dropped and not tried again.
  expect(await sendChanges(me)).toBe(true);
});

test('changes made offline go out in their order, those of an unsent message after it', async () => {
  isOnline.mockReturnValue(false);
  const sent = await store({ id: 'sent', text: 'One' });
  const queued = await store({ id: 'queued', text: 'Two', status: 'queued' });
  await sendChange(chat, queued, { patch: { step: 1 }, before: {} });
  await sendChange(chat, sent, { patch: { step: 2 }, before: {} });
  await sendChange(chat, sent, { patch: { step: 3 }, before: {} });
  await sendChange(chat, queued, { patch: { step: 4 }, before: {} });
  expect(patch).not.toHaveBeenCalled();

  isOnline.mockReturnValue(true);
  // Changes 2 and 3 go out. Change 1 belongs to a message that is still queued, so it is held, and
  // 4 stays behind it.
  expect(await sendChanges(me)).toBe(false);
  await store({ id: 'queued', status: 'sent' });
  expect(await sendChanges(me)).toBe(true);
  expect(patch.mock.calls.map(([, changed]) => changed?.step)).toEqual([2, 3, 1, 4]);
});

test.each(['queued', 'failed'] as const)(
  'a %s message stays deleted, though the server has never heard of it',
  async (status) => {
    jest.mocked(unsendGroupMessage).mockRejectedValue({ code: '42501' });
    const group = { ...chat, isGroup: true };
    const before = { text: 'Wrong group', deleted: false };
    const id = `deleted while ${status}`;
    const message = await store({ id, text: '', status, deleted: true });
    // A null patch takes the message back. The refusal doesn't restore the text, as it would for a
    // message that was sent.
    await sendChange(group, message, { patch: null, before });
    expect(await findMessage(id)).toMatchObject({ text: '', deleted: true });
    expect(await sendChanges(me)).toBe(true);
  },
);
