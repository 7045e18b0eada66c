import { act, renderHook, waitFor } from '@testing-library/react-native';

import { useAppStore } from './appStore';
import { draftsKey } from './storedKeys';
import { useDraft } from './useDraft';

const signIn = (me: string) =>
  act(() => {
    useAppStore.getState().setUser({ uid: me, ovUserId: me, apiSessionToken: me });
  });

const open = (form: string) => renderHook(() => useDraft(form, { text: '', pieces: 1 })).result;

test('what was typed outlives the screen, belongs to its person, and goes when it was sent', async () => {
  signIn('ann');
  const first = open('note');
  act(() => first.current[1]((now) => ({ ...now, text: 'Half a' })));
  expect(open('note').current[0]).toEqual({ text: 'Half a', pieces: 1 });
  signIn('bob');
  expect(first.current[0].text).toBe('');
  signIn('ann');
  expect(first.current[0].text).toBe('Half a');
  await waitFor(async () => expect(await draftsKey.of('ann:note').get()).toBeTruthy());

  act(() => first.current[2]());
  expect(first.current[0].text).toBe('');
  await waitFor(async () => expect(await draftsKey.of('ann:note').get()).toBeNull());
});

test('a restarted app finds it, unless something was typed meanwhile', async () => {
  signIn('ann');
  for (const form of ['ann:left', 'ann:typed']) await draftsKey.of(form).set({ text: 'Before' });
  const [left, typed] = [open('left'), open('typed')];
  act(() => typed.current[1]({ text: 'Now', pieces: 2 }));
  await waitFor(() => expect(left.current[0]).toEqual({ text: 'Before', pieces: 1 }));
  expect(typed.current[0]).toEqual({ text: 'Now', pieces: 2 });
});
