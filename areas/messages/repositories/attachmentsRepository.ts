/*
 * Ties a stored file to its message with a row in `ov_attachments`; the file itself isn't uploaded
 * here.
 */
import { supabase } from '@/server/client';

interface AttachmentRecord {
  /** The row's id. */
  messageId: string;
  storagePath: string;
  storageBucket?: string;
  originalName?: string | null;
  mimeType?: string | null;
  /** In bytes. */
  sizeBytes?: number | null;
}

/** Describes a message's file on the server. */
export async function insertMessageAttachment(record: AttachmentRecord): Promise<void> {
  // `||` turns empty texts into the default too, while `??` keeps a size of 0 and makes only a
  // missing one null.
  const { error } = await supabase.from('ov_attachments').insert({
    message_id: record.messageId,
    storage_path: record.storagePath,
    storage_bucket: record.storageBucket || 'chat-media',
    original_name: record.originalName || null,
    mime_type: record.mimeType || null,
    size_bytes: record.sizeBytes ?? null,
  });
  if (error) throw error;
}
