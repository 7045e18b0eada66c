import type { ChatPlace } from './chat.types';

/** Under which the phone keeps what it has at hand for a conversation: two accounts share nothing. */
export const placeName = ({ me, conversationId }: ChatPlace): string => `${me}:${conversationId}`;
