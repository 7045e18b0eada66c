import type { Fields } from '@/base/fields';

/** The chat that a notification is about. */
export interface NotifiedChat {
  me: string;
  peer: string;
  /** The key of a direct conversation, or the id of its row. */
  reference: string;
  isGroup: boolean;
  keyVersion: number;
}

/** One thing that a chat notification wants done, with what its push said. */
export interface ChatAction {
  push: Fields;
  operationId: string;
  chat: NotifiedChat;
}
