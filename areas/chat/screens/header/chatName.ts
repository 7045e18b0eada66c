/*
 * Picks a chat's shown name, with a fixed wording if none is set.
 */
import type { ChatConversation } from '../..';

export const chatName = ({ isGroup, groupName, name }: ChatConversation): string =>
  (isGroup && groupName) || name || (isGroup ? 'Orvanta Group' : 'Orvanta contact');
