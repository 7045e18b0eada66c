/*
 * Runs saving, loading and clearing of drafts against the key-value storage, including the length
 * limit of 450,000. Most steps go through the public functions; the last test writes raw texts
 * under the same key to imitate stored drafts that saving would not produce. The tests share one
 * person and conversation, so each starts from whatever the previous one left.
 */
import { keyValue } from '@/platform/storage/keyValue';
import { normalizeOrvantaRichDocument } from './document/document';
import type { OrvantaRichDocument } from './document/records';
import { clearRichDraft, loadRichDraft, saveRichDraft } from './drafts';
import { draftKey } from './storedKeys';

const picture = (src: string) =>
  normalizeOrvantaRichDocument(
    { type: 'doc', content: [{ type: 'inline_image', attrs: { src } }] },
    { allowLocalMedia: true },
  );
const document = picture('file:///a.png');
const draft = draftKey.of('ann', 'ann_bob');

test('a draft is kept for its person and conversation until it is cleared', async () => {
  const replyPreview = { id: '1', text: 'Hi', type: 'text', senderName: 'Bob' };
  await saveRichDraft('ann', 'ann_bob', { document, plainText: 'a', richMode: true, replyPreview });
  expect(await loadRichDraft('ann', 'ann_bob')).toEqual({
    document,
    plainText: 'a',
    richMode: true,
    replyPreview,
    updatedAt: expect.any(Number),
  });
  expect(await loadRichDraft('bob', 'ann_bob')).toBeNull();
  await clearRichDraft('ann', 'ann_bob');
  expect(await loadRichDraft('ann', 'ann_bob')).toBeNull();

  // Without a person nothing is written, and the draft above has been cleared, so no key may
  // remain.
  await saveRichDraft('', 'ann_bob', { document });
  expect(await keyValue.keys('orvanta:chat:rich-draft')).toEqual([]);
});

test('a draft that is too large keeps its pictures by their address, or leaves the earlier one', async () => {
  // The picture alone has the full permitted length, so the JSON around it pushes the draft over
  // the limit and forces the second attempt without local media.
  const src = 'data:image/png;base64,'.padEnd(450_000, 'A');
  const mediaUrl = 'https://a.b/c.ovm';
  const uploaded = { type: 'doc', content: [{ type: 'inline_image', attrs: { src, mediaUrl } }] };
  await saveRichDraft('ann', 'ann_bob', { document: uploaded as OrvantaRichDocument });
  const kept = (await loadRichDraft('ann', 'ann_bob'))?.document.content[0]?.attrs;
  expect(kept).toMatchObject({ src: mediaUrl, mediaUrl });

  // The reply is stored as given, so dropping local media can't shorten it and both attempts are
  // too long.
  const long = { document: picture('file:///a.png'), replyPreview: { id: src } };
  await expect(saveRichDraft('ann', 'ann_bob', long)).rejects.toThrow(
    'Rich draft is too large to save safely',
  );
  // The error comes before anything is written, which is why the earlier draft is still there.
  expect((await loadRichDraft('ann', 'ann_bob'))?.document.content[0]?.attrs).toEqual(kept);
});

test('a stored draft that can not be used counts as none, and goes when it is too large', async () => {
  const load = async (stored: string) => {
    await draft.set(stored);
    return [await loadRichDraft('ann', 'ann_bob'), Boolean(await draft.get())];
  };
  const sparse = '{"richMode":"true"}';
  // JSON allows trailing spaces, so padding changes only the length: 450,000 is still accepted.
  // The text "true" is not the boolean, hence `richMode` is false.
  expect((await load(sparse.padEnd(450_000)))[0]).toMatchObject({ richMode: false, updatedAt: 0 });
  // One character more, and the draft is removed without being parsed.
  expect(await load(sparse.padEnd(450_001))).toEqual([null, false]);
  // Unusable but short texts load as null and stay in storage; only the length check removes.
  expect(await load('{"document":{"type":"text"}}')).toEqual([null, true]);
  expect(await load('{')).toEqual([null, true]);
});
