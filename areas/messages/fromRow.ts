import { type Fields, fieldsOf, firstOf, timeOf } from '@/base/fields';
import type { ChatMessage } from './records';
import { inBothSpellings } from './spellings';

/**
 * The names under which a message's fields are stored, after the value for a missing one. The first
 * name with a value counts; one that begins with a dot is a key of the row's metadata.
 */
const sources: Record<string, [missing: string | null, ...names: string[]]> = {
  id: ['', 'id', '.id'],
  supabaseId: ['', 'id'],
  serverId: ['', 'id', '.server_id'],
  localId: ['', 'local_id', '.local_id'],
  conversation_id: ['', 'conversation_id', '.conversation_id'],
  senderOvUserId: ['', 'sender_user_id', '.senderOvUserId', '.sender_user_id'],
  sender_user_id: [null, 'sender_user_id', '.sender_user_id'],
  sender_uid: ['', 'sender_uid', '.sender_uid', '.sender'],
  sender: [
    '',
    'sender_user_id',
    '.sender_user_id',
    '.senderOvUserId',
    'sender_uid',
    '.sender',
    '.sender_uid',
  ],
  receiverOvUserId: [null, 'receiver_user_id', '.receiverOvUserId', '.receiver_user_id'],
  receiver_user_id: [null, 'receiver_user_id', '.receiver_user_id'],
  receiver_uid: [null, 'receiver_uid', '.receiver_uid'],
  receiverUid: [
    null,
    'receiver_user_id',
    '.receiver_user_id',
    '.receiverOvUserId',
    'receiver_uid',
    '.receiver_uid',
  ],
  group_id: [null, 'group_id', '.group_id'],
  groupId: [null, 'group_id', '.group_id'],
  text: ['', '.text', 'body'],
  body: ['', 'body', '.text'],
  encryptedText: [null, 'encrypted_text', '.encryptedText', '.encrypted_text'],
  encrypted_text: [null, 'encrypted_text', '.encrypted_text', '.encryptedText'],
  contentType: [null, '.content_type', '.contentType'],
  contentVersion: [null, '.content_version', '.contentVersion'],
  schemaVersion: [null, '.schema_version', '.schemaVersion'],
  featureVersion: [null, '.feature_version', '.featureVersion'],
  type: ['text', '.type', 'message_type'],
  message_type: ['text', 'message_type', '.type'],
  status: ['sent', 'status', '.status'],
  delivered_at: [null, 'delivered_at'],
  read_at: [null, 'read_at'],
  duration: [null, '.duration', '.duration_ms'],
  caption: ['', '.caption'],
};

/** In characters: one emoji may consist of many. */
const maxEmojiLength = 32;
const isEmoji = (given: unknown) =>
  typeof given === 'string' && given !== '' && given.length <= maxEmojiLength;

/** One emoji per person. Drops anything else that another phone may have written. */
const reactionsOf = (given: unknown) =>
  Object.fromEntries(Object.entries(fieldsOf(given)).filter(([, emoji]) => isEmoji(emoji)));

/** The message of a row, together with every key of the row's metadata. */
export function denormalizeMessage(row: Fields = {}): ChatMessage {
  const metadata = fieldsOf(row.metadata);
  const message: Fields = { ...metadata, ...inBothSpellings(metadata) };
  for (const name in sources) {
    const [missing, ...names] = sources[name] ?? [null];
    message[name] = missing;
    for (const key of names) {
      const value = key[0] === '.' ? metadata[key.slice(1)] : row[key];
      if (value === undefined || value === '' || typeof value === 'object') continue;
      message[name] = value;
      break;
    }
  }
  const ts = row.sent_at ? timeOf(row.sent_at) : firstOf(metadata, 'ts', 'sent_at');
  message.ts = message.sent_at = ts ?? Date.now();
  message.created_at = row.created_at;
  if (metadata.reactions) message.reactions = reactionsOf(metadata.reactions);
  message.metadata = metadata;
  return message as ChatMessage;
}
