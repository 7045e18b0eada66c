import { files } from '@/platform/storage/files';
import { sharedFileAddress } from '@/server/storageDownloads';
import type { RelayAttachmentType } from '../../records/work/relayAttachments';
import { relayMediaFolder } from '../../storedKeys';

declare const kind: unique symbol;

/** Where this phone keeps a picture that somebody has sent. It means nothing to any other phone. */
export type ReceivedCopy = string & { readonly [kind]: 'received' };

const safe = (name: string) => name.replace(/[^\w.-]/g, '_');

/** With its dot, or "". The name at upload decides, if there is one. */
function extensionOf(originalName: string | null, address: string): string {
  const name = originalName || address.split('/').at(-1)?.replace(/\?.*/, '') || '';
  return /\.[a-z\d]{1,10}$/i.exec(name)?.[0] ?? '';
}

interface Attachment {
  request_id?: string | null;
  order_id?: string | null;
  attachment_type: RelayAttachmentType;
  /** Its name at upload. */
  original_name?: string | null;
}

/**
 * Keeps a picture that came with a request or an order, and returns its address on the phone. Null where
 * there is nothing to keep: browsers do that themselves, and other servers' files are not followed.
 */
export async function downloadRelayMedia(
  { request_id, order_id, attachment_type, original_name = null }: Attachment,
  relayUrl: string,
): Promise<ReceivedCopy | null> {
  const source = sharedFileAddress(relayUrl);
  if (!source || !files.canDownload) return null;
  const folder = safe(request_id || order_id || 'request');
  const file = safe(attachment_type || 'media') + extensionOf(original_name, relayUrl);
  const address = relayMediaFolder.addressOf(`${folder}/${file}`);
  await files.download(source, address);
  return address as ReceivedCopy;
}
