/*
 * Follows the past messages of a group from Ann's phone to that of Dan, who joins later. Ann
 * founds the group and fills her local store with messages of many kinds; Dan asks for the
 * history, Ann approves, and her phone provides it. The steps build on each other: a deletion in
 * between forces a second delivery, a damaged package comes before the good one, and the last part
 * relies on Dan having received the messages.
 */
import { createStore } from 'zustand/vanilla';

import { foundGroup, invite, join, openPhoneWith } from '@/backend/testing/groupPhones';
import { createTasks } from '@/store/tasks';
import { newGroupState, type OpenGroup } from '../openGroup';

const open = (name: string) =>
  openPhoneWith(name, () => {
    // Collects what the person would be told, so that silence can be tested as well.
    const alerts: string[] = [];
    const bus = require('@/base/alerts/alertBus') as typeof import('@/base/alerts/alertBus');
    bus.setBrovikAlertPresenter(({ message }) => alerts.push(message));
    return {
      alerts,
      ...(require('@/store/appStore') as typeof import('@/store/appStore')),
      ...(require('./handOver') as typeof import('./handOver')),
      ...(require('@/areas/messages/repositories/messagesRepository') as typeof import('@/areas/messages/repositories/messagesRepository')),
      ...(require('@/areas/messages/localMessages') as typeof import('@/areas/messages/localMessages')),
    };
  });

/**
 * A new store and new tasks for each call, so only the phone's modules and storage remember
 * anything from one call to the next.
 */
const chatOf = (me: string, conversationId: string): OpenGroup => ({
  me,
  conversationId,
  isGroup: true,
  store: createStore(() => newGroupState(true)),
  tasks: createTasks(),
  isOpen: () => true,
});

test('a newcomer gets what was granted, and nothing that was unsent, deleted or unreadable', async () => {
  const [ann, bob, eve, dan] = await Promise.all(['Ann', 'Bob', 'Eve', 'Dan'].map(open));
  if (!ann || !bob || !eve || !dan) throw new Error('A phone is missing.');
  // Ann's own messages are stored under "You". This name has to take its place in the package, or
  // Dan would see himself as the author.
  ann.useAppStore.getState().updateUser({ name: 'Ann' });
  const group = await foundGroup(ann, bob, eve);
  const message = { clientMessageId: 'first', encryptedText: 'OV2.a.b' } as const;
  // The server's time is used for the local copies below, which puts them before Dan's arrival.
  const { sent_at } = await ann.groups.sendGroupMessage({ conversationId: group, ...message });
  const regretted = await ann.groups.sendGroupMessage({
    conversationId: group,
    ...message,
    clientMessageId: 'regretted',
  });
  await invite(ann, dan, group);
  await join(dan, group);
  const ts = Date.parse(sent_at);
  // A minute from now, and so outside the range that is granted to Dan.
  const later = Date.now() + 60_000;
  // Of these eight, only "first" and "reply" may reach Dan in the end. "regretted" is still a
  // proper message here and is deleted later on.
  await ann.upsertLocalMessages(ann.id, group, [
    {
      id: 'first',
      text: 'Hello',
      richDocument: { type: 'doc', content: [{ type: 'inline_image' }] },
      senderOvUserId: ann.id,
      senderName: 'You',
      ts,
      status: 'read',
      mediaUrl: 'https://a',
    },
    { id: 'regretted', text: 'A secret', ts, status: 'read' },
    {
      id: 'reply',
      text: 'Oh',
      ts,
      status: 'read',
      replyTo: { id: 'regretted', text: 'A secret' },
    },
    { id: 'failed', text: 'Not sent', ts, status: 'failed' },
    { id: 'deleted', text: 'Gone', ts, deleted: true },
    { id: 'unreadable', text: '[Unable to decrypt message]', ts },
    { id: 'event', text: 'Bob joined the group', ts, type: 'system' },
    { id: 'later', text: 'After Dan has joined', ts: later },
  ]);

  await dan.groups.requestPastGroupConversation(group);
  const [request] = await ann.groups.listGroupHistoryRequests(group);
  await ann.groups.decideGroupHistoryRequest(request?.request_id ?? '', true);
  const [offer] = await ann.groups.listHistoryTransfersForSource(group);
  if (!offer) throw new Error('Nobody was asked for the messages.');
  // Approval alone doesn't close the gap, but Dan can't ask a second time meanwhile.
  expect(await dan.groups.getGroupMembershipState(group)).toMatchObject({
    has_history_gap: true,
    can_request_history: false,
  });
  // Silent, as without a press on the button: even a success shows no alert.
  await ann.provideHistory(chatOf(ann.id, group), offer, true);
  expect(ann.alerts).toEqual([]);

  const waiting = async () => (await dan.groups.getMyHistoryTransfers(group))[0];
  // The package has it still, and so has Ann's phone, which hasn't heard of it.
  await ann.softDeleteMessage(regretted.id);
  // The deletion has emptied the package on the server and set the transfer back to waiting for a
  // source, so Ann's phone can provide it again.
  expect(await waiting()).toMatchObject({ status: 'pending_source', payload_ciphertext: null });
  await ann.provideHistory(chatOf(ann.id, group), offer, true);
  const transfer = await waiting();
  if (!transfer) throw new Error('Nothing was sent.');
  // Only the content is spoilt. It fails twice, but the second failure of the same transfer is not
  // reported.
  const damaged = { ...transfer, payload_ciphertext: 'OV2.a.b' };
  await dan.receiveHistory(chatOf(dan.id, group), damaged);
  await dan.receiveHistory(chatOf(dan.id, group), damaged);
  expect(dan.alerts).toHaveLength(1);

  await dan.receiveHistory(chatOf(dan.id, group), transfer);
  // The second alert overall, after the one about the damaged package. It counts "first" and
  // "reply".
  expect(dan.alerts[1]).toContain('2 messages were stored locally');
  const received = await dan.loadLocalMessages(dan.id, group);
  // The image inside the document is not handed on; a line of text stands in its place.
  const text = 'Hello\n📷 Image · not part of the shared history';
  const hello = { id: 'first', text, senderOvUserId: ann.id, senderName: 'Ann', ts };
  // The reply survives, but its quote must not give away the deleted text.
  const reply = { id: 'reply', replyTo: { text: 'Message deleted' } };
  expect(received).toMatchObject([hello, reply]);
  expect(received[0]?.mediaUrl).toBeUndefined();
  // Once Dan has stored the messages, the server no longer holds the content.
  expect(await dan.groups.getMyHistoryTransfers(group)).toMatchObject([
    { status: 'consumed', payload_ciphertext: null },
  ]);
  expect(await dan.groups.getGroupMembershipState(group)).toMatchObject({ has_history_gap: false });

  // The others see what he says to it, and nothing that he says in their names.
  const marks = { reactions: { [dan.id]: '👍', [eve.id]: '😢' } };
  await dan.groups.markPastGroupMessage(group, 'first', marks);
  const first = (await bob.groups.listGroupMessages(group)).at(-1);
  // Dan sent a reaction in Eve's name as well, and only his own was kept.
  expect(first?.metadata.reactions).toEqual({ [dan.id]: '👍' });
});
