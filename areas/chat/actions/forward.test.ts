/*
 * Checks that forwarding fills the composer and reports what it couldn't carry. A store with the
 * three composer fields stands for the chat, which is enough while no picture has to be stored.
 */
import { createStore } from 'zustand/vanilla';

import type { ChatMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { documentOfText } from '../composer/composer';
import { forwardMessages } from './forward';

const messageOf = (fields: Partial<ChatMessage>) => fields as ChatMessage;

test('what is forwarded comes below what was written, and what stays behind is named', async () => {
  const before = { plainText: 'See', document: documentOfText('See'), composerKey: 0 };
  const chat = { store: createStore(() => before) } as unknown as ChatSession;
  const voice = messageOf({ type: 'audio', text: '' });
  await expect(forwardMessages(chat, [voice])).rejects.toThrow('This message type cannot');
  // The very same state object: when nothing can be carried, the composer isn't touched.
  expect(chat.store.getState()).toBe(before);

  const words = ['12 Allen Avenue\n\nIkeja', 'Two'].map((text) =>
    messageOf({ type: 'text', text }),
  );
  const forwarding = forwardMessages(chat, [...words, voice]);
  await expect(forwarding).rejects.toThrow('One of the selected messages cannot be forwarded');
  const { plainText, document } = chat.store.getState();
  expect(plainText).toBe('See\n12 Allen Avenue\n\nIkeja\n\nTwo');
  // "See" gives one paragraph, the address three because of its empty line, then comes the rule
  // and "Two".
  expect(document.content.map(({ type }) => type)).toEqual([
    'paragraph',
    'paragraph',
    'paragraph',
    'paragraph',
    'horizontal_rule',
    'paragraph',
  ]);
});
