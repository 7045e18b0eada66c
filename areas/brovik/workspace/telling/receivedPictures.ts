import { timeOf } from '@/base/fields';
import { files } from '@/platform/storage/files';
import type { SharedAddress } from '@/server/storageDownloads';
import {
  type BrovikRelayAttachment,
  markBrovikRelayAttachmentDelivered,
  markBrovikRelayAttachmentMediaSaved,
} from '../../records/work/relayAttachments';
import type { Wish } from '../../records/work/wish';
import { slice } from '../slices';
import type { Workspace } from '../workspace.types';
import { downloadRelayMedia, type ReceivedCopy } from './relayMedia';

interface ReceivedPictures {
  /** This phone's copies, by the address that records name. No record names a copy itself. */
  copies: Readonly<Record<string, ReceivedCopy>>;
  /** The requests and orders whose pictures have been fetched. */
  fetched: readonly string[];
}

/** Pictures that the other side has sent. They show without a network, too. */
export const receivedPictures = slice<ReceivedPictures>(
  'receivedPictures',
  () => ({ copies: {}, fetched: [] }),
  ['copies', 'fetched'],
);

/** What to show for an address: the phone's copy if there is one. */
export const shownPicture = ({ copies }: ReceivedPictures, address: string): string =>
  copies[address] ?? address;

const fieldOfType = {
  fabric_image: 'fabricImage',
  style_image: 'styleImage',
  garment_image: 'garmentImage',
} as const;

interface WithPictures extends Pick<Wish, 'fabricImage' | 'styleImage' | 'garmentImage'> {
  id: string;
  createdAt: number | string | null;
}

/** So long the sender's phone may take to say which files there are. In milliseconds. */
const patience = 86_400_000;

const running = new Set<string>();

/** Fetches the pictures of new requests or orders, whose attachments are listed by their id. */
export async function receivePictures(
  workspace: Workspace,
  records: readonly WithPictures[],
  listAttachments: (id: string) => Promise<BrovikRelayAttachment[]>,
): Promise<void> {
  // Browsers keep what they have shown.
  if (!files.canDownload) return;
  for (const record of records) {
    const { id, fabricImage, styleImage } = record;
    const isKnown = receivedPictures.of(workspace).fetched.includes(id) || running.has(id);
    if (isKnown || !(fabricImage || styleImage)) continue;
    running.add(id);
    try {
      const listed = new Set<string>();
      for (const attachment of await listAttachments(id)) {
        const field = fieldOfType[attachment.attachment_type];
        const source = record[field];
        if (source) await receive(workspace, attachment, source as SharedAddress);
        listed.add(field);
      }
      const isWhole = ['fabricImage', 'styleImage'].every(
        (field) => listed.has(field) || !record[field as 'fabricImage'],
      );
      if (!isWhole && Date.now() - timeOf(record.createdAt) < patience) continue;
      receivedPictures.change(workspace, ({ fetched }) => ({ fetched: [...fetched, id] }));
    } catch (error) {
      // The next load tries again.
      console.warn('[BrovikManagerNative] relay media receive failed', id, error);
    } finally {
      running.delete(id);
    }
  }
}

async function receive(
  workspace: Workspace,
  attachment: BrovikRelayAttachment,
  source: SharedAddress,
): Promise<void> {
  const copy = await downloadRelayMedia(attachment, source);
  if (!copy) return;
  receivedPictures.change(workspace, ({ copies }) => ({ copies: { ...copies, [source]: copy } }));
  await markBrovikRelayAttachmentDelivered(attachment.id);
  await markBrovikRelayAttachmentMediaSaved(attachment.id);
}
