/*
 * Copies the fabric and style pictures of an order to a storage path of its own, and puts the new
 * addresses into a copy of the order. For each kind it finds a file to send, uploads it, registers
 * the attachment for sender and receiver, and then extends the result. The order passed in stays
 * unchanged, and saving the returned one is left to the caller.
 */
import { type SharedAddress, sharedFileAddress } from '@/server/storageDownloads';
import { uploadPicture } from '@/server/storageUploads';
import type { BrovikOrder } from '../records/work/orders';
import {
  type RelayAttachmentType,
  upsertBrovikRelayAttachment,
} from '../records/work/relayAttachments';
import { pictureBucket } from '../workspace/pictures';
import { receivedPictures } from '../workspace/telling/receivedPictures';
import { downloadRelayMedia } from '../workspace/telling/relayMedia';
import type { Workspace } from '../workspace/workspace.types';

const mimeType = 'image/jpeg';

const kinds = [
  { image: 'fabricImage', relay: 'fabricRelayUrl', name: 'fabric' },
  { image: 'styleImage', relay: 'styleRelayUrl', name: 'style' },
] as const;

/** This phone's copy; browsers have the address itself for a file. */
const fileOf = async (workspace: Workspace, picture: SharedAddress, attachment: Attachment) =>
  receivedPictures.of(workspace).copies[picture] ??
  (await downloadRelayMedia(attachment, picture)) ??
  picture;

interface Attachment {
  order_id: string;
  attachment_type: RelayAttachmentType;
}

/**
 * Stores the pictures of a new order's request for the order itself, which outlives the request, and returns it
 * with their addresses. Those that are stored already stay as they are.
 */
export async function storePictures(
  workspace: Workspace,
  order: BrovikOrder,
): Promise<BrovikOrder> {
  let result = order;
  for (const { image, relay, name } of kinds) {
    const picture = order[image];
    // A relay address marks a picture as stored, because both addresses are set together at the
    // end of a round.
    if (!picture || order[relay]) continue;
    const attachmentType: RelayAttachmentType = `${name}_image`;
    const attachment = { order_id: order.id, attachment_type: attachmentType };
    const file = await fileOf(workspace, picture, attachment);
    const storagePath = `brovik-orders/${order.id}/${name}.jpg`;
    const stored = await uploadPicture(pictureBucket, storagePath, file, mimeType);
    await upsertBrovikRelayAttachment({
      orderId: order.id,
      attachmentType,
      storageBucket: pictureBucket,
      storagePath,
      originalName: `${name}.jpg`,
      mimeType,
      senderUid: workspace.me,
      receiverUid: order.clientUid,
    });
    const address = sharedFileAddress(stored);
    // Built on `result` and not on `order`; otherwise the round for the style would drop the
    // addresses that the round for the fabric has just set.
    result = { ...result, [image]: address, [relay]: address };
  }
  return result;
}
