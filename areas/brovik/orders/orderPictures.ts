import type { Fields } from '@/base/fields';
import { sharedFileAddress } from '@/server/storageDownloads';
import { uploadFile } from '@/server/storageUploads';
import type { BrovikOrder } from '../records/work/orders';
import {
  type BrovikRelayAttachment,
  type RelayAttachmentType,
  upsertBrovikRelayAttachment,
} from '../records/work/relayAttachments';
import { downloadRelayMedia } from '../workspace/telling/relayMedia';
import type { Workspace } from '../workspace/workspace.types';

const bucket = 'chat-media';
const mimeType = 'image/jpeg';

const kinds = [
  { image: 'fabricImage', relay: 'fabricRelayUrl', column: 'fabric_relay_url', name: 'fabric' },
  { image: 'styleImage', relay: 'styleRelayUrl', column: 'style_relay_url', name: 'style' },
] as const;

/** Phones upload only files of their own. Pictures on other servers are left where they are. */
async function fileOf(picture: string, attachment: Fields): Promise<string | null> {
  if (!/^https?:/.test(picture)) return picture;
  const file = await downloadRelayMedia(attachment as BrovikRelayAttachment, picture);
  return file ?? sharedFileAddress(picture);
}

/**
 * Stores an order's pictures where its client sees them, too, and returns the order with their addresses.
 * Those that are stored already stay as they are.
 */
export async function storePictures(
  workspace: Workspace,
  order: BrovikOrder,
): Promise<BrovikOrder> {
  let result = order;
  for (const { image, relay, column, name } of kinds) {
    const picture = order[image];
    if (!picture) continue;
    const attachmentType: RelayAttachmentType = `${name}_image`;
    let address = order[relay] || order[column];
    if (!address) {
      const attachment = { order_id: order.id, attachment_type: attachmentType };
      const file = await fileOf(String(picture), attachment);
      if (!file) continue;
      const storagePath = `brovik-orders/${order.id}/${name}.jpg`;
      address = await uploadFile(bucket, storagePath, file, mimeType);
      await upsertBrovikRelayAttachment({
        orderId: order.id,
        attachmentType,
        storageBucket: bucket,
        storagePath,
        originalName: `${name}.jpg`,
        mimeType,
        senderUid: workspace.me,
        receiverUid: order.clientUid,
      });
    }
    result = { ...result, [image]: address, [relay]: address };
  }
  return result;
}
