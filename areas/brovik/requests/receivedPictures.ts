import { type Fields, firstText, textOf } from '@/base/fields';
import { files } from '@/platform/storage/files';
import { sharedFileAddress } from '@/server/storageDownloads';
import type { BrovikJobRequest } from '../records/work/jobRequests';
import {
  listBrovikRelayAttachmentsForRequest,
  markBrovikRelayAttachmentDelivered,
  markBrovikRelayAttachmentMediaSaved,
} from '../records/work/relayAttachments';
import { downloadRelayMedia } from '../workspace/telling/relayMedia';

const fieldOfType = {
  fabric_image: 'fabricImage',
  style_image: 'styleImage',
  garment_image: 'garmentImage',
} as const;

type PictureField = (typeof fieldOfType)[keyof typeof fieldOfType];

/** Where this phone keeps the pictures that came with requests, by request. */
export type ReceivedPictures = Readonly<Record<string, Partial<Record<PictureField, string>>>>;

/** Pictures of the shared library may be on another server. */
const libraryAddress = (address: string): string | null =>
  sharedFileAddress(address) ?? (address.startsWith('https://') ? address : null);

/**
 * Takes this phone's copies of the pictures. Other addresses come from the sender, and could name any
 * file of this phone: only those on our server are followed.
 */
export function withOwnPictures(
  request: BrovikJobRequest,
  received: ReceivedPictures,
): BrovikJobRequest {
  const own = received[request.id] ?? {};
  const references = (list: readonly Fields[]) =>
    list.flatMap((reference) => {
      const url = sharedFileAddress(firstText(reference, 'url', 'uri'));
      return url ? [{ ...reference, url, uri: url }] : [];
    });
  const snapshot: Fields = request.garmentSnapshot;
  return {
    ...request,
    fabricImage: own.fabricImage ?? sharedFileAddress(textOf(request.fabricImage)),
    styleImage: own.styleImage ?? sharedFileAddress(textOf(request.styleImage)),
    garmentImage: own.garmentImage ?? libraryAddress(textOf(request.garmentImage)),
    garmentSnapshot: {
      ...snapshot,
      imageUri: libraryAddress(textOf(snapshot.imageUri)),
    },
    styleReferences: references(request.styleReferences),
    styleReferenceSnapshot: references(request.styleReferenceSnapshot),
  };
}

interface Receiver {
  known: ReceivedPictures;
  keep: (requestId: string, pictures: ReceivedPictures[string]) => void;
}

const running = new Set<string>();

/** Downloads the pictures of new requests, so that they show without a network, too. */
export async function receivePictures(
  requests: readonly BrovikJobRequest[],
  { known, keep }: Receiver,
): Promise<void> {
  // Browsers keep what they have shown.
  if (!files.canDownload) return;
  for (const request of requests) {
    const { id, fabricImage, styleImage } = request;
    if (known[id] || running.has(id) || !(fabricImage || styleImage)) continue;
    running.add(id);
    try {
      keep(id, await receive(request));
    } catch (error) {
      // The next load tries again.
      console.warn('[BrovikManagerNative] incoming relay media receive failed', id, error);
    } finally {
      running.delete(id);
    }
  }
}

async function receive(request: BrovikJobRequest): Promise<ReceivedPictures[string]> {
  const pictures: Partial<Record<PictureField, string>> = {};
  for (const attachment of await listBrovikRelayAttachmentsForRequest(request.id)) {
    const field = fieldOfType[attachment.attachment_type];
    const source = field && textOf(request[field]);
    const saved = source && (await downloadRelayMedia(attachment, source));
    if (!saved) continue;
    pictures[field] = saved;
    await markBrovikRelayAttachmentDelivered(attachment.id);
    await markBrovikRelayAttachmentMediaSaved(attachment.id);
  }
  return pictures;
}
