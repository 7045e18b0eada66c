/*
 * Renders a bubble whose type, and that of the message it answers, is a name that plain objects
 * inherit. Looking such a type up in an object would find something that is no entry.
 */
import { render, screen } from '@testing-library/react-native';

import type { ChatMessage } from '@/lib/messages/records';
import { MessageBubble } from './MessageBubble';

// What a phone names here reaches the others as it is.
test.each(['__proto__', 'constructor'])('a message of type "%s" shows its words', (type) => {
  const message: ChatMessage = { id: '1', type, text: 'Hello', replyTo: { id: '2', type } };
  const looks = { isOwn: false, hasName: false, ownColor: '#000000', query: '', isTarget: false };
  render(<MessageBubble message={message} {...looks} onRetry={() => {}} />);
  expect(screen.getByText(/Hello/)).toBeTruthy();
});
