/*
 * Turns a message, whose fields may come in several spellings, into the row that is sent to the
 * server. Values are looked up under their known names, first match first, and written both to the
 * row's columns and to its metadata, where older and newer names stand side by side. Whether the
 * message counts as sealed is decided early, because the columns and the metadata both depend on
 * it.
 */
import { type Fields, fieldsOf, firstOf, firstText, isoTime, isUuid, timeOf } from '@/base/fields';
import type { MessageInput, NewMessageRow } from './records';
import { withoutQuotedText, withoutTexts } from './secrecy';
import { inBothSpellings } from './spellings';

const clientIdNames = ['local_id', 'localId', 'client_message_id', 'clientMessageId'];
const keyVersionNames = [
  'encryptionKeyVersion',
  'encryption_key_version',
  'keyVersion',
  'key_version',
];

/** The version of the key that encrypted the message. */
export function encryptionVersionForMessage(message: MessageInput): number {
  // The version in the metadata wins over one on the message itself. A missing, zero or
  // non-numeric version becomes 1.
  const named =
    firstOf(fieldsOf(message.metadata), 'key_version') ?? firstOf(message, ...keyVersionNames);
  return Number(named) || 1;
}

/**
 * The row's id: the phone's own where it is a valid one, so that a repeated message is recognised.
 */
function rowIdOf(message: MessageInput): string | undefined {
  // The order matters: the server's id comes first, then the message's own, then the phone's local
  // one. With no `server_id`, an `id` of "tmp-1" and a UUID as `local_id`, the row gets the local
  // one. Without a valid candidate the id stays undefined.
  const ids = [message.server_id, message.id, firstText(message, ...clientIdNames)];
  return ids.map((id) => String(id ?? '').trim()).find(isUuid);
}

/** The row has clear text only if the message isn't encrypted. */
export function normalizeMessage(message: MessageInput = {}): NewMessageRow {
  // Gives null, never undefined, for a missing field, which the comparison with null for
  // `isSealed` needs.
  const first = (...names: string[]) => firstOf(message, ...names) ?? null;
  const own = fieldsOf(message.metadata);
  const spelled = inBothSpellings(message);
  const encryptedText = first('encrypted_text', 'encryptedText') as string | null;
  const isRichDocument =
    (first('contentType', 'content_type') ?? own.content_type) === 'rich_document';
  // A rich document counts as sealed even when it brings no encrypted text, so its words don't end
  // up in `body`.
  const isSealed = isRichDocument || encryptedText !== null;
  // The names are in order of preference, which differs between callers: `body` looks at `body`
  // first, `text` at `text`. A sealed message gives an empty string for each.
  const word = (...names: string[]) => (isSealed ? '' : String(first(...names) ?? ''));

  const senderId = firstText(message, 'sender_user_id', 'senderUserId', 'senderOvUserId');
  const receiverId =
    firstText(message, 'receiver_user_id', 'receiverUserId', 'receiverOvUserId') || null;
  // A time given as text goes into the column unchanged, and other values are converted to ISO
  // text. The metadata holds the same moment through `timeOf`.
  const sentAt = first('sent_at', 'ts') ?? Date.now();
  // A rich document has a number for each version, 1 if none is given, and prefers the first name.
  // Other messages prefer the second name and may have no version at all.
  const version = (name: string, twin: string) =>
    isRichDocument ? Number(first(name, twin) ?? 1) : first(twin, name);

  // In the metadata, later entries replace earlier ones: first the message's own metadata, then
  // the doubled spellings, then the fields named one by one. A null replaces an earlier value too,
  // and `withoutNulls` then drops the key.
  return {
    id: rowIdOf(message),
    conversation_id: String(message.conversation_id ?? ''),
    sender_user_id: senderId,
    receiver_user_id: receiverId,
    group_id: first('group_id', 'groupId') as string | null,
    encrypted_text: encryptedText,
    rich_text: isSealed ? null : (first('rich_text', 'richText') as string | null),
    body: word('body', 'text', 'plain_text'),
    message_type: String(first('message_type', 'type') ?? 'text'),
    sent_at: typeof sentAt === 'string' ? sentAt : isoTime(sentAt),
    created_at: String(first('created_at') ?? new Date().toISOString()),
    metadata: withoutNulls({
      ...(isSealed ? withoutTexts(own) : own),
      ...spelled,
      // It has a column of its own, and may be long.
      encryptedText: undefined,
      encrypted_text: undefined,
      replyTo: withoutQuotedText(spelled.replyTo),
      reply_to: withoutQuotedText(spelled.reply_to),
      id: first('id'),
      local_id: firstText(message, ...clientIdNames),
      server_id: first('server_id'),
      conversation_id: message.conversation_id,
      key_version: encryptionVersionForMessage(message),
      senderOvUserId: senderId,
      sender_user_id: senderId,
      sender: senderId,
      receiverOvUserId: receiverId,
      receiver_user_id: receiverId,
      group_id: first('group_id'),
      text: word('text', 'body', 'plain_text'),
      plain_text: word('plain_text', 'text', 'body'),
      rich_text: isSealed ? null : first('rich_text'),
      caption: word('caption'),
      content_type: isRichDocument ? 'rich_document' : first('content_type', 'contentType'),
      content_version: version('contentVersion', 'content_version'),
      schema_version: version('schemaVersion', 'schema_version'),
      feature_version: version('featureVersion', 'feature_version'),
      type: first('type', 'message_type') ?? 'text',
      message_type: first('message_type', 'type') ?? 'text',
      status: first('status') ?? 'sent',
      failed: message.failed === true,
      failed_reason: first('failed_reason'),
      duration: first('duration', 'duration_ms'),
      ts: timeOf(sentAt),
      sent_at: timeOf(sentAt),
      delivered_at: first('delivered_at'),
      read_at: first('read_at'),
      expires_at: first('expires_at'),
    }),
  };
}

/** Each row travels several times, and most messages have few of the fields. */
const withoutNulls = (fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value != null));
