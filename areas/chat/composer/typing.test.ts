/*
 * Checks what others are told of typing, by driving a real chat session on a fake clock with the
 * repository's call mocked, and checks the wording of a group's label.
 */
import { setTypingState } from '@/areas/messages/repositories/typingRepository';
import { useAppStore } from '@/store/appStore';
import { groupTypingLabel } from '../jobs/typingJob';
import { openChat } from '../openChat';
import { handleTextChange } from './composer';
import { publishTypingActivity } from './typing';

jest.mock('../jobs/chatJobs', () => ({ chatJobs: [] }));
jest.mock('@/areas/messages/repositories/typingRepository', () => ({
  setTypingState: jest.fn(async () => {}),
}));

afterEach(() => jest.useRealTimers());

test('typing is told now and then while it goes on, and its end once, unless a recording follows', () => {
  jest.useFakeTimers({ now: 1000 });
  const me = '11111111-1111-4111-8111-111111111111';
  useAppStore.getState().setUser({ uid: me, ovUserId: me, apiSessionToken: 'token' });
  useAppStore.getState().setOnlineSessionState(me, 'token', false, true);
  const chat = openChat({ me, conversation: { ovUserId: 'bob' } });
  // Keys fall at 1000, 2000, 3000, 4000 and 5000 ms. The first is told; the next one told is at
  // 4000, the first more than 2500 ms later. The idle timer of the last key then sends 0 at 8000.
  for (const text of ['H', 'He', 'Hel', 'Hell', 'Hello']) {
    handleTextChange(chat, text);
    jest.advanceTimersByTime(1000);
  }
  jest.advanceTimersByTime(60_000);
  // Emptying the text counts as typing too, so this time is told. The recording cancels its idle
  // timer, hence no second 0.
  handleTextChange(chat, '');
  const recording = { type: 'recording', at: Date.now() } as const;
  publishTypingActivity(chat, recording);
  jest.advanceTimersByTime(60_000);
  chat.close();
  const told = jest.mocked(setTypingState).mock.calls.map(([, , state]) => state);
  expect(told).toEqual([1000, 4000, 0, recording.at, recording]);
});

test('a group sees the names of two, and how many others there are', () => {
  const labels = [['Ann'], ['Ann', 'Bob'], ['Ann', 'Bob', 'Eve']].map(groupTypingLabel);
  expect(labels).toEqual([
    'Ann is typing…',
    'Ann and Bob are typing…',
    'Ann, Bob and 1 others are typing…',
  ]);
});
