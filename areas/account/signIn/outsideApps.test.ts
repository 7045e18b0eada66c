/*
 * Checks the three openers with an in-memory clipboard and phone apps that record what they are
 * given. One sign-in runs through the whole test, so each expectation builds on the state set
 * before.
 */
import { opened } from '@/platform/links/phoneApps.memory';
import { clipboard } from '@/platform/touch/clipboard.memory';
import { openCallDialer, openRcsComposer, openSmsComposer } from './outsideApps';
import { createSignIn } from './signIn';

test('what to call or to send is copied, and opened where the phone does it', async () => {
  const signIn = createSignIn();
  await openCallDialer(signIn);
  expect(signIn.store.getState().message).toBe('Registration number is not ready yet.');

  const targetNumber = '+2342015550180';
  signIn.store.setState({ targetNumber, method: 'sms', challenge: 'K7PX3M' });
  await openCallDialer(signIn);
  expect([clipboard.text, ...opened]).toEqual([targetNumber, [targetNumber]]);
  // The verification runs by SMS, so the RCS composer has to refuse its code.
  await openRcsComposer(signIn);
  expect(signIn.store.getState().message).toBe('RCS verification details are not ready yet.');
  await openSmsComposer(signIn);
  expect([clipboard.text, opened.at(-1)]).toEqual(['K7PX3M', [targetNumber, 'K7PX3M']]);
});
