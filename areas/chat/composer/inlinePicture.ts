/*
 * Puts encrypted pictures into a rich text document. A pasted picture first becomes a file and is
 * made lighter, then takes the same path as a picked one: check that the chat may be written to,
 * get the key, read and encrypt the bytes, upload them, and hand the resulting attributes to the
 * caller's insert function. The document gets a reduced preview for display beside the address of
 * the encrypted original. Files written here on the way are removed whether or not the upload
 * succeeds.
 */
import { authorizeGroupAttachment } from '@/areas/groups/messages';
import type { RichImageAttributes } from '@/areas/richText/document/records';
import { previewSize } from '@/areas/richText/editor/showPictures';
import { encryptRichMediaBytes } from '@/areas/richText/pictures/mediaFile';
import { rememberRichMediaPreview } from '@/areas/richText/pictures/openPicture';
import { pictureFolder } from '@/areas/richText/storedKeys';
import { fromBase64 } from '@/base/bytes/base64';
import { lighten, type PickedImage } from '@/platform/media/imageLibrary';
import { reducePicture } from '@/platform/media/reducePicture';
import { randomUuid } from '@/platform/security/random';
import { files } from '@/platform/storage/files';
import { hasOnlineAccess } from '@/server/access';
import { uploadFile } from '@/server/storageUploads';
import type { ChatSession } from '../chat.types';
import { mediaKeyOf } from '../keys/pictureKeys';
import { keyForSending } from '../keys/sendingKey';
import { mayWrite } from '../sending/mayWrite';

/**
 * 12 × 1024 × 1024, compared with the picture's bytes before encryption.
 */
const maxBytes = 12_582_912;
const minWidth = 48;
const maxWidth = 240;

/** Puts a picture where the caret is once it is uploaded. */
type Insert = (picture: RichImageAttributes) => Promise<void>;

/** Encrypts a picture with the conversation's key, uploads and inserts it. Fails with a sentence for people. */
export async function insertEncryptedInlineImage(
  chat: ChatSession,
  picked: Pick<PickedImage, 'uri' | 'mime'>,
  insert: Insert,
): Promise<void> {
  // When writing isn't allowed, it ends without an error and without inserting anything.
  if (await mayWrite(chat)) await insert(await storeInlinePicture(chat, picked));
}

/** Encrypts and uploads a picture. Returns what a document says of it. */
export async function storeInlinePicture(
  chat: ChatSession,
  { uri, mime: mimeType }: Pick<PickedImage, 'uri' | 'mime'>,
): Promise<RichImageAttributes> {
  if (!hasOnlineAccess()) throw new Error('Connect to add a picture.');
  const key = await keyToWriteWith(chat);
  if (chat.isGroup) await authorizeGroupAttachment(chat.conversationId);
  const bytes = await files.read(uri);
  if (!bytes.length) throw new Error('Inline image is empty');
  if (bytes.length > maxBytes) {
    throw new Error('Inline picture exceeds the 12 MiB safety limit.');
  }
  const preview = await reducePicture(uri, previewSize);
  const storagePath = `chat/${chat.conversationId}/rich-inline/${randomUuid()}.ovm`;
  const mediaUrl = await upload(storagePath, await encryptRichMediaBytes(bytes, key));

  // The preview's width is held between 48 and 240, and the height follows its proportions but is
  // at least 32. A preview of 600 × 400 is shown as 240 × 160; one of 1000 × 20 would be 5 high
  // and gets 32.
  const width = Math.min(Math.max(preview.width, minWidth), maxWidth);
  const stored = { src: preview.address, mediaUrl, mediaId: storagePath, storagePath, mimeType };
  // Takes the bytes as they were before encryption.
  await rememberRichMediaPreview({ ...stored, encrypted: true }, bytes);
  return {
    ...stored,
    encrypted: true,
    width,
    height: Math.max(32, Math.round((preview.height * width) / preview.width)),
    wrap: 'inline',
    align: 'left',
    caption: '',
    alt: '',
    title: '',
  };
}

/**
 * Whatever stops the sending key from being found, the caller gets this one sentence.
 */
async function keyToWriteWith(chat: ChatSession) {
  const found = await keyForSending(chat).catch(() => {
    throw new Error('Encryption must be ready before inserting an inline picture.');
  });
  return mediaKeyOf(chat, found.version, found.key);
}

/** Uploads need a file, so write one for the upload only. */
async function upload(path: string, content: Uint8Array): Promise<string> {
  const type = 'application/octet-stream';
  const name = path.slice(path.lastIndexOf('/') + 1);
  const place = pictureFolder.addressOf(name);
  const address = await files.write(place, content, type);
  try {
    // The await matters: without it the finally block would remove the file while the upload may
    // still need it.
    return await uploadFile('chat-media', path, address, type);
  } finally {
    files.remove(address);
  }
}

/** The same for a pasted picture. */
export async function insertClipboardImage(
  chat: ChatSession,
  dataUri: string,
  mimeType: string,
  insert: Insert,
): Promise<void> {
  // Accepts only base64 image data. The match ends at the comma, so its length tells where the
  // content starts.
  const data = /^data:image\/[a-z\d.+-]+;base64,/i.exec(dataUri);
  if (!data) throw new Error('Clipboard image format is not supported.');
  const bytes = fromBase64(dataUri.slice(data[0].length).replace(/\s/g, ''));
  if (bytes.length > maxBytes) {
    throw new Error('Clipboard image exceeds the 12 MiB safety limit.');
  }
  const name = `paste-${randomUuid()}.${mimeType.includes('jpeg') ? 'jpg' : 'png'}`;
  const uri = await files.write(pictureFolder.addressOf(name), bytes, mimeType);
  // Holds the first file before `lighten` runs, so that it is removed even if that fails. Being a
  // set, it lists an address once if `lighten` returns the same one.
  const copies = new Set([uri]);
  try {
    const photo = await lighten({ uri, mime: mimeType, name });
    copies.add(photo.uri);
    await insertEncryptedInlineImage(chat, photo, insert);
  } finally {
    for (const copy of copies) files.remove(copy);
  }
}
