import { formatTime } from '@/base/dates';
import { spokenMessage } from './spokenMessage';

test('a message is spoken whole, with all that its bubble shows', () => {
  const ts = new Date(2026, 10, 3, 17, 40).getTime();
  const text = `The lace is here${'. It is long'.repeat(40)}`;
  const reactions = { bob: '🔥' };
  const replyTo = { id: '1', type: 'image', senderName: 'Bob' };
  const message = { id: '2', type: 'image', text, ts, reactions, replyTo, edited: true };
  expect(spokenMessage(message, { senderName: 'You', status: 'Read' })).toBe(
    `You, ${formatTime(ts)}: Image: ${text}. Answers Bob: Image. Reactions: 🔥. Edited. Read`,
  );
  const early = { id: '3', type: 'text', text: 'Yes', ts, replyTo: { id: '1' } };
  expect(spokenMessage(early, { senderName: 'Bob' })).toBe(
    `Bob, ${formatTime(ts)}: Yes. Answers a message`,
  );
});
