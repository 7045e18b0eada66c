/*
 * Render checks that the bubble copes with odd input: type names that collide with an object's
 * built-in properties, and a text with a huge number of links.
 */
import { render, screen } from '@testing-library/react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { BubbleText } from './BubbleText';
import { MessageBubble } from './MessageBubble';

// Types come unchecked from the sender's phone.
test.each(['__proto__', 'constructor'])('a message of type "%s" shows its words', (type) => {
  // The quote carries the same odd type, so its drawing is tested too.
  const message: ChatMessage = { id: '1', type, text: 'Hello', replyTo: { id: '2', type } };
  const looks = { isOwn: false, hasName: false, ownColor: '#000000', query: '', isTarget: false };
  render(<MessageBubble message={message} {...looks} onRetry={() => {}} />);
  expect(screen.getByText(/Hello/)).toBeTruthy();
});

test('a text made of thousands of links holds up nobody', () => {
  // The text has 20,000 links in 100,000 characters.
  render(<BubbleText text={'a.co '.repeat(20_000)} query="" />);
  expect(screen.getAllByRole('link').length).toBeLessThan(500);
});
