import { files } from '@/platform/storage/files';
import { sharedFileAddress } from '@/server/storageDownloads';
import type { BrovikRelayAttachment } from '../../records/work/relayAttachments';
import { relayMediaFolder } from '../../storedKeys';

const safe = (name: string) => name.replace(/[^\w.-]/g, '_');

/** With its dot, or "". The name at upload decides, if there is one. */
function extensionOf(originalName: string | null, address: string): string {
  const name = originalName || address.split('/').at(-1)?.replace(/\?.*/, '') || '';
  return /\.[a-z\d]{1,10}$/i.exec(name)?.[0] ?? '';
}

/**
 * Keeps a picture that came with a request or an order, and returns its address on the phone. Null where
 * there is nothing to keep: browsers do that themselves, and other servers' files are not followed.
 */
export async function downloadRelayMedia(
  attachment: BrovikRelayAttachment,
  relayUrl: string,
): Promise<string | null> {
  const source = sharedFileAddress(relayUrl);
  if (!source || !files.canDownload) return null;
  const { request_id, order_id, attachment_type, original_name } = attachment;
  const folder = safe(request_id || order_id || 'request');
  const file = safe(attachment_type || 'media') + extensionOf(original_name, relayUrl);
  const address = relayMediaFolder.addressOf(`${folder}/${file}`);
  await files.download(source, address);
  return address;
}
