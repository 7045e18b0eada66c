/*
 * Checks that a listing which reaches a closed connection isn't taken as received, so that the
 * next connection on the same session asks for it again. The server's side is mocked, while
 * session and connection are the real ones.
 */
import { denormalizeConversation } from '@/areas/messages/repositories/conversationRecords';
import { listUserConversations } from '@/areas/messages/repositories/conversationsRepository';
import { runProcedure } from '@/server/runProcedure';
import { createListSession } from '../listSession';
import { connectList } from './connection';

jest.mock('@/areas/messages/repositories/conversationsRepository');
jest.mock('@/areas/people/contacts/contactRuntime');
jest.mock('@/areas/groups/groupService');
jest.mock('@/server/runProcedure');
jest.mock('./directProfiles');
jest.mock('./sealedPreviews');

test('a listing that arrives when the network has just gone is asked for again', async () => {
  const choir = denormalizeConversation({ id: 'choir', type: 'group', title: 'Choir' });
  jest.mocked(runProcedure).mockResolvedValue({ count: 1, conversations: [] });
  const session = createListSession('ann');
  Object.assign(session, { isFollowed: true, contacts: [] });
  const settle = () => new Promise((resolve) => setTimeout(resolve));

  const lost = connectList(session);
  // Closing from inside the answer makes sure that the listing is under way but its connection is
  // closed when the result arrives. The second connection calls this too, where closing the lost
  // one again changes nothing.
  jest.mocked(listUserConversations).mockImplementation(async () => {
    lost.close();
    return [choir];
  });
  await settle();
  const connection = connectList(session);
  await settle();
  expect(session.store.getState().rows).toMatchObject([{ name: 'Choir' }]);
  connection.close();
});
