import type { ChatCipherText } from '@/base/crypto';
import type { Fields } from '@/base/fields';

export type MessageStatus = 'failed' | 'sending' | 'queued' | 'sent' | 'delivered' | 'read';

/** The answered message. Its text stays on the phone: in rows it is empty. */
export interface ReplyQuote {
  id: string;
  type?: string;
  text?: string;
  senderName?: string;
}

/** What answers quote of a deleted message. */
export const deletedQuote = 'Message deleted';

/** The part of a rich document that this area needs. */
export interface RichNode {
  type?: string;
  text?: string;
  content?: RichNode[];
}

/**
 * A message in the app. Older versions and other clients also use snake_case names, which are read
 * and written but not typed here.
 */
export type ChatMessage = {
  id: string;
  /** The id of the stored row; "" for a message that was never stored. */
  supabaseId?: string;
  serverId?: string;
  /** The id that the sending phone gave the message. */
  localId?: string;
  clientMessageId?: string;
  /** The conversation's row id on messages from the server. */
  conversation_id?: string;
  /** The conversation's reference on the phone. */
  conversationId?: string;

  sender?: string;
  senderUid?: string;
  senderOvUserId?: string;
  senderName?: string;
  receiverUid?: string | null;
  receiverOvUserId?: string | null;
  groupId?: string | null;

  type?: string;
  status?: MessageStatus;
  /** When it was sent, in milliseconds. */
  ts?: number;
  createdAt?: number;
  sentAt?: number;
  queuedAt?: number;
  retryingAt?: number;
  delivered_at?: string | null;
  read_at?: string | null;
  failed?: boolean;
  failedReason?: string | null;
  failedAt?: number;

  text?: string;
  plainText?: string;
  richText?: string | null;
  richDocument?: RichNode | null;
  caption?: string;
  encryptedText?: string | null;
  encryptionKeyVersion?: number;
  contentType?: string | null;
  contentVersion?: number | null;
  schemaVersion?: number | null;
  featureVersion?: number | null;
  replyTo?: ReplyQuote | null;

  mediaUrl?: string | null;
  imageUrl?: string | null;
  videoUrl?: string | null;
  audioUrl?: string | null;
  fileUrl?: string | null;
  localUri?: string | null;
  storagePath?: string | null;
  mediaName?: string | null;
  mediaMime?: string | null;
  mediaSize?: number | null;
  /** Opens the stored file, in Base64. Files from before they were encrypted have none. */
  fileKey?: string | null;
  /** In milliseconds. */
  duration?: number | null;
  noteKind?: string | null;
  uploading?: boolean;
  uploadProgress?: number;

  /** One emoji for each person. */
  reactions?: Record<string, string>;
  starredBy?: string[];
  /** When this person saved it, on this phone. */
  savedAt?: number;
  /** It came with a backup of the person's earlier account. */
  isFromEarlierAccount?: boolean;
  edited?: boolean;
  editedAt?: number;
  deleted?: boolean;
  deletedFor?: string[];
  expired?: boolean;

  /** Everything else in the row, such as cards. */
  metadata?: Fields;
};

/** A message whose fields may have any of their names. */
export type MessageInput = Partial<ChatMessage> & Fields;

/** A message as this phone stores it, with fields that never leave it. */
export type LocalMessage = ChatMessage & {
  conversationId: string;
  ts: number;
  /**
   * The phone has everything that was sent between this time and the message. It is stored with the
   * message itself, so that it is never true of messages that got lost.
   */
  knownFrom?: number;
  /** The push's preview, encrypted like the message; null once the push was sent. */
  encryptedPreview?: ChatCipherText | null;
  /** Where the upload of its file was begun: the next try sends only what is missing. */
  uploadAddress?: string | null;
  /** Mentions ("@name") that the server has yet to resolve. */
  mentionTokens?: string[];
};

/** A row of `ov_messages`. Times are ISO texts. */
export interface MessageRow {
  id: string;
  conversation_id: string;
  sender_user_id: string;
  receiver_user_id: string | null;
  group_id: string | null;
  encrypted_text: string | null;
  rich_text: string | null;
  body: string;
  message_type: string;
  status: MessageStatus;
  sent_at: string;
  created_at: string;
  delivered_at: string | null;
  read_at: string | null;
  media_saved_at: string | null;
  /** On messages of groups. */
  client_message_id?: string | null;
  reply_to_message_id?: string | null;
  reply_to_external_id?: string | null;
  /** `key_version` is the version of the key that encrypted the message. */
  metadata: Fields;
}

/** The columns that a phone writes; the server adds the rest. */
export type NewMessageRow = Omit<
  MessageRow,
  'id' | 'status' | 'delivered_at' | 'read_at' | 'media_saved_at'
> & { id?: string };
