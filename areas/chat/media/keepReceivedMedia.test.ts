/*
 * Runs keepReceivedMedia on a message whose words change while its file is still downloading. The
 * message is stored and shown first; the mocked prepareMediaUri then saves newer words under the
 * same id before it returns an address. The stored row must end up with both the newer words and
 * the address.
 */
import { loadLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { files } from '@/platform/storage/files';
import type { ChatSession } from '../chat.types';
import { ShownMessages } from '../messages/shownMessages';
import { keepReceivedMedia } from './keepReceivedMedia';
import { prepareMediaUri } from './mediaSource';

jest.mock('./mediaSource');
jest.mock('../messages/refreshLists');
jest.mock('@/areas/messages/repositories/messagesRepository');

test('a caption that is edited during the download stays edited', async () => {
  jest.replaceProperty(files, 'canDownload', true);
  const shown = new ShownMessages();
  const chat = { me: 'ann', conversationId: 'ann_bob', shown } as unknown as ChatSession;
  const save = async (text: string) => {
    const [message] = await upsertLocalMessages(chat.me, chat.conversationId, [
      { id: 'photo', senderOvUserId: 'bob', type: 'image', ts: 1, text },
    ]);
    if (!message) throw new Error('The message was not stored.');
    return shown.add(message) ?? message;
  };
  const message = await save('Six at the gate');
  // The message handed to keepReceivedMedia still has the old words, so writing it back whole
  // would undo this save.
  jest.mocked(prepareMediaUri).mockImplementation(async () => {
    await save('Seven at the gate');
    return 'file:///photo.jpg';
  });

  await keepReceivedMedia(chat, [message]);
  expect(await loadLocalMessages(chat.me, chat.conversationId)).toMatchObject([
    { text: 'Seven at the gate', type: 'image', localUri: 'file:///photo.jpg' },
  ]);
});
