import { useAppStore } from './appStore';

const personNow = () => useAppStore.getState().user?.ovUserId;

/** Returns whether the person is still the same. Signing in changes nobody. */
export function samePerson(): () => boolean {
  const person = personNow();
  return () => !person || personNow() === person;
}
