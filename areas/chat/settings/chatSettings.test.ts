/*
 * Runs the mute and archive handlers at the same time against a repository that holds one record
 * in memory, to show that the second write builds on the first.
 */
import { createStore } from 'zustand/vanilla';

import * as repository from '@/areas/messages/repositories/conversationsRepository';
import type { ChatSession } from '../chat.types';
import { handleArchiveChat, handleMuteChat } from './chatSettings';

jest.mock('@/areas/messages/repositories/conversationsRepository');

test('two settings that change at once both stay', async () => {
  let stored: repository.ChatSettings | null = null;
  jest.mocked(repository.getChatSettings).mockImplementation(async () => stored);
  jest.mocked(repository.upsertChatSettings).mockImplementation(async (record) => {
    // Replaces the whole record, so a write based on an outdated read would lose the other
    // setting.
    stored = record as unknown as repository.ChatSettings;
    return stored;
  });
  const store = createStore(() => ({ directMuted: false, directArchived: false }));
  const chat = { me: 'ann', contactUid: 'bob', conversationId: 'ann_bob', store };
  // Has no `isGroup`, so both handlers take the path of a direct chat.
  const bobs = chat as unknown as ChatSession;

  await Promise.all([handleMuteChat(bobs), handleArchiveChat(bobs)]);
  expect(stored).toMatchObject({ muted: true, archived: true });
  expect(store.getState()).toMatchObject({ directMuted: true, directArchived: true });
});
