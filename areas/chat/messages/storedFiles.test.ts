/*
 * Tests that files go together with the messages that showed them, on the server and on the phone.
 * The messages are put into the local store first, because the tested code looks there for others
 * that show the same picture. The server's file removal is a mock: the tests check what it was
 * called with, and one has it fail.
 */
import { loadLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { rememberRichMediaPreview, richPictureAtHand } from '@/areas/richText/pictures/openPicture';
import * as uploads from '@/server/storageUploads';
import { removeOwnFiles, removeStoredFiles } from './storedFiles';
import { takeEmptied } from './takeRevisions';

const me = '11111111-1111-4111-8111-111111111111';
const conversationId = `${me}_22222222-2222-4222-8222-222222222222`;
const chat = { me, conversationId };

/**
 * The path is the media id too, so that one string stands for the picture throughout.
 */
const pictureAt = (storagePath: string) => ({
  ...{ src: '', mediaUrl: `https://orvanta.example/${storagePath}`, mediaId: storagePath },
  ...{ storagePath, mimeType: 'image/png', encrypted: true },
});
type Picture = ReturnType<typeof pictureAt>;

const textWith = (...pictures: Picture[]) => ({
  type: 'doc',
  content: [
    {
      type: 'paragraph',
      content: pictures.map((attrs) => ({ type: 'inline_image', attrs })),
    },
  ],
});

test('with a deleted text go its pictures, except those that another message shows', async () => {
  const removed = jest.spyOn(uploads, 'removeFiles').mockResolvedValue();
  const own = pictureAt(`chat/${conversationId}/rich-inline/own.ovm`);
  const forwarded = pictureAt(`chat/${conversationId}/rich-inline/forwarded.ovm`);
  const elsewhere = pictureAt('chat/another/rich-inline/elsewhere.ovm');
  for (const picture of [own, forwarded]) {
    await rememberRichMediaPreview(picture, new Uint8Array([1]));
  }
  // This message stays and shows the forwarded picture, which therefore has to survive.
  await upsertLocalMessages(me, conversationId, [
    { id: 'again', ts: 2, richDocument: textWith(forwarded) },
  ]);
  const gone = {
    ...{ id: 'gone', ts: 1, conversationId },
    richDocument: textWith(own, forwarded, elsewhere),
  };
  // Stored as well: a message that goes must not count as one that still shows its pictures.
  await upsertLocalMessages(me, conversationId, [gone]);

  expect(await removeStoredFiles(chat, [gone])).toBe(true);
  // One call with one path: the forwarded picture is still in use, and the third lies under
  // another chat's path.
  expect(removed.mock.calls).toEqual([['chat-media', [own.storagePath]]]);
  await removeOwnFiles(chat, [gone]);
  expect([own, forwarded].map((picture) => richPictureAtHand(picture) !== undefined)).toEqual([
    false,
    true,
  ]);
});

test('who learns that a chat was emptied deletes their own files from the server, or tries again', async () => {
  const storagePath = `chat/${conversationId}/image/own.sealed`;
  await upsertLocalMessages(me, conversationId, [
    { id: 'photo', ts: 3, type: 'image', storagePath },
  ]);
  const at = new Date().getTime();
  const emptied = [{ conversation: conversationId, by: 'bob', at, ids: ['photo'] }];
  const removed = jest.spyOn(uploads, 'removeFiles').mockReset();
  // The first removal fails, later ones work.
  removed.mockRejectedValueOnce(new TypeError('Network request failed')).mockResolvedValue();
  // The error comes before the photo is marked as expired, so the second call finds it again.
  await expect(takeEmptied(me, emptied)).rejects.toThrow('Network request failed');
  await takeEmptied(me, emptied);
  expect(removed).toHaveBeenLastCalledWith('chat-media', [storagePath]);
  // The line about bob's emptying is stored in this conversation too, hence the search by id.
  const photo = (await loadLocalMessages(me, conversationId)).find(({ id }) => id === 'photo');
  expect(photo).toMatchObject({ expired: true, storagePath: null });
});
