import type { Fields } from '@/base/fields';

/** The chat that a notification is about. */
export interface NotifiedChat {
  me: string;
  peer: string;
  /** The key of a direct conversation, or a row id. */
  reference: string;
  isGroup: boolean;
  keyVersion: number;
}

/** An operation on a chat notification, and the data of its push. */
export interface ChatAction {
  push: Fields;
  operationId: string;
  chat: NotifiedChat;
}
