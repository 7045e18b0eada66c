/*
 * Pins down how a message becomes a one-line preview, which picture counts as its first, and what
 * is handed on when it is forwarded. The small builders make loose messages and documents, so the
 * cases can mix old and new field names, damaged documents and pictures at different depths.
 */
import type { MessageInput } from '@/areas/messages/records';
import { cloneRichDocumentForForward, compactMessagePreview, firstRichImage } from './previews';

const picture = (attrs: object) => ({ type: 'inline_image', attrs });
const rich = (...content: object[]) => ({ richDocument: { type: 'doc', content } });
const web = 'https://a.b/c.png';

// The rows follow the order of fallback. A document holding just a picture gives an empty text
// that still beats `text`, hence 'Message'; a document that cannot be read throws, and `text` is
// used after all.
test.each<[string, MessageInput]>([
  ['two lines', { plainText: ' two\n\n lines ', text: 'other' }],
  ['old name', { plainText: '', plain_text: 'old name' }],
  ['in a document', { plainText: ' ', ...rich({ type: 'text', text: 'in a document' }) }],
  ['Message', { ...rich(picture({ src: web })), text: 'other', caption: 'other' }],
  ['damaged', { richDocument: { content: 5 }, text: 'damaged' } as unknown as MessageInput],
  ['sea', { type: 'video', caption: 'sea' }],
  ['📷 Image', { message_type: 'IMAGE' }],
  ['🎙️ Voice note', { type: 'audio' }],
  ['Message', {}],
])('the preview is %j', (expected, message) => {
  expect(compactMessagePreview(message)).toBe(expected);
});

test('a preview is as long as it may be, and never empty', () => {
  const message = { text: 'a'.repeat(300) };
  // An undefined limit takes the default of 240, and 0 is raised to 1.
  const lengths = [undefined, 180, 0].map((max) => compactMessagePreview(message, max).length);
  expect(lengths).toEqual([240, 180, 1]);
});

test('the first picture of a message is the first that a reader meets', () => {
  // The search goes depth first, so a picture inside a quote comes before a later one at the top
  // level.
  const quoted = { type: 'blockquote', content: [picture({ src: 'first' })] };
  expect(firstRichImage(rich(quoted, picture({ src: 'second' })))).toEqual({ src: 'first' });
  expect(firstRichImage({ text: 'none' })).toBeNull();
});

test('rich messages and pictures are forwarded as documents, others as words', () => {
  // The local `src` means nothing to another reader, so the copy must take `mediaUrl` in its
  // place.
  const encrypted = picture({ src: 'file:///a', mediaUrl: web, encrypted: true });
  expect(cloneRichDocumentForForward(rich(encrypted))?.content[0]?.attrs).toMatchObject({
    src: web,
    encrypted: true,
  });
  // The capital in the type and the space before the address must not stop the picture from being
  // recognised.
  const image = { id: '7', type: 'Image', image_url: ` ${web}`, caption: 'sea' };
  expect(cloneRichDocumentForForward(image)?.content[0]?.content?.[0]?.attrs).toMatchObject({
    src: web,
    mediaUrl: web,
    mediaId: '7',
    storagePath: null,
    mimeType: 'image/jpeg',
    encrypted: false,
    width: 240,
    wrap: 'block',
    align: 'center',
    caption: 'sea',
  });
  // One fails on its type, the other because its address is not http or https.
  const others = [
    { ...image, type: 'video' },
    { ...image, image_url: 'file:///a' },
  ];
  expect(others.map(cloneRichDocumentForForward)).toEqual([null, null]);
});
