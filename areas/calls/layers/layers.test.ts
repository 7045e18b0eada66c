import { setAppPhase } from '@/platform/app/appState.memory';
import { callService } from '@/platform/calls/callService';
import { pictureInPicture } from '@/platform/calls/pictureInPicture';
import { moveAppIntoWindow } from '@/platform/calls/pictureInPicture.memory';
import { type CallPlace, callLayer, callPlace } from './callLayer';
import { followLock } from './followLock';
import { followWindow } from './followWindow';

type Call = Parameters<typeof callLayer>[0];

const [unlocked, locked, unknown] = (['unlocked', 'locked', 'unknown'] as const).map(
  (lock): CallPlace => ({ lock, isInWindow: false }),
) as [CallPlace, CallPlace, CallPlace];
const shown: Call = { callState: 'connected', isMinimised: false };
const minimised: Call = { callState: 'connected', isMinimised: true };

test.each<[string, Call, CallPlace, ReturnType<typeof callLayer>]>([
  ['on its screen', shown, unlocked, 'screen'],
  ['in the bubble', minimised, unlocked, 'bubble'],
  [
    'in the bubble until its end was shown',
    { ...minimised, callState: 'ended' },
    unlocked,
    'bubble',
  ],
  ['above the lock', minimised, locked, 'lockScreen'],
  [
    'above the lock until its end was shown',
    { ...shown, callState: 'ended' },
    locked,
    'lockScreen',
  ],
  ['as if locked before the phone has answered', shown, unknown, 'lockScreen'],
  [
    'on its screen for somebody who has just dialled',
    { ...shown, callState: 'calling' },
    unknown,
    'screen',
  ],
  ['in the small window', shown, { ...unlocked, isInWindow: true }, 'window'],
  ['above the lock, not in the window', shown, { ...locked, isInWindow: true }, 'lockScreen'],
  [
    'as ended in the window',
    { ...shown, callState: 'idle' },
    { ...unlocked, isInWindow: true },
    'window',
  ],
  ['nowhere without a call', { ...shown, callState: 'idle' }, locked, null],
])('a call shows %s', (_where, call, place, layer) => {
  expect(callLayer(call, place)).toBe(layer);
});

const settled = () => jest.advanceTimersByTimeAsync(0);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the last answer about the lock counts, until the call is over', async () => {
  const lock = () => callPlace.getState().lock;
  followLock()();
  expect(lock()).toBe('unlocked');

  let answer: () => Promise<unknown> = async () => ({ locked: true });
  Object.assign(callService!, { getCallPresentationState: () => answer() });
  const stop = followLock();
  await settled();
  expect(lock()).toBe('locked');
  answer = async () => Promise.reject(new Error('The phone is busy.'));
  await jest.advanceTimersByTimeAsync(500);
  expect(lock()).toBe('locked');
  answer = async () => ({});
  setAppPhase('active');
  await settled();
  expect(lock()).toBe('unlocked');
  answer = async () => ({ locked: true });
  setAppPhase('active');
  stop();
  await settled();
  expect(lock()).toBe('unknown');
});

test('an event about the small window outdates an older answer', async () => {
  let answer = (_isInside: boolean) => {};
  jest.spyOn(pictureInPicture, 'isAppInside').mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  const returned = jest.fn();
  const stop = followWindow(returned);
  const isInWindow = () => callPlace.getState().isInWindow;

  moveAppIntoWindow(true);
  answer(false);
  await settled();
  expect(isInWindow()).toBe(true);
  expect(returned).not.toHaveBeenCalled();

  // The person closes the window, and opens the app later.
  setAppPhase('background');
  moveAppIntoWindow(false);
  expect(returned).not.toHaveBeenCalled();
  setAppPhase('active');
  answer(false);
  await settled();
  expect(returned).toHaveBeenCalledTimes(1);
  setAppPhase('active');
  answer(false);
  await settled();
  expect(returned).toHaveBeenCalledTimes(1);
  stop();
});
