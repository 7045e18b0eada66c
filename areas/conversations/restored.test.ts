/*
 * Follows a conversation list from its first load to a restored backup: messages are saved for a
 * group that the list doesn't have, the restore is announced, and the group must then appear as a
 * row.
 */
import { saveLocalMessages } from '@/areas/messages/localMessages';
import { tellMessagesRestored } from '@/areas/messages/restoredMessages';
import { conversationListOf } from './conversationList';

const me = '11111111-1111-4111-8111-111111111111';
const group = '33333333-3333-4333-8333-333333333333';

test('a group that one has left is in the list as soon as a backup has brought it back', async () => {
  const list = conversationListOf(me);
  const end = list.follow();
  // The store leaves "loading" asynchronously, so each round yields to the timers.
  while (list.store.getState().status === 'loading') {
    await new Promise((resolve) => setTimeout(resolve));
  }
  expect(list.store.getState().rows).toEqual([]);

  await saveLocalMessages(me, group, [
    { id: 'a', senderOvUserId: 'bob', senderName: 'Bob', text: 'Who sings?', ts: 1 },
    { id: 'b', senderOvUserId: me, senderName: 'You', text: 'I do', ts: 2 },
  ]);
  // Subscribe before the announcement, or the change could pass unnoticed and the test would hang.
  const changed = new Promise((resolve) => list.store.subscribe(resolve));
  tellMessagesRestored(me);
  await changed;
  expect(list.store.getState().rows).toMatchObject([
    { isGroup: true, uid: group, name: 'Bob', lastMessage: 'I do' },
  ]);
  end();
});
