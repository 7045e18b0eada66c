/*
 * Holds stored entries to their order and their names by making single reads of the store fail or
 * hang, or by planting broken JSON below the key's own methods. The tests share one key, so each
 * uses another owner.
 */
import { secrets } from '@/platform/security/secrets';
import { keyValue } from '@/platform/storage/keyValue';
import { storedJson, storedSecret } from './storedKey';

const numbers = storedJson<number[]>('numbers:', 'account');

test('changes of an entry follow each other, whatever a slow phone does', async () => {
  const entry = numbers.of('ann', 'chat');
  const add = (number: number) => entry.change((present) => [...(present ?? []), number]);
  jest.spyOn(keyValue, 'get').mockRejectedValueOnce(new Error('Not now'));
  // All three start before any has finished. Without the queue, the second and third could both
  // read an empty entry, and one number would be lost.
  const [failed, ...added] = [add(1), add(2), add(3)];
  await expect(failed).rejects.toThrow('Not now');
  expect(await entry.get()).toEqual([2, 3]);
  expect(await added[1]).toEqual([2, 3]);
  expect(await numbers.idsAfter('ann')).toEqual(['chat']);
  // The search starts with "numbers:an:", colon included, so "numbers:ann:chat" doesn't match.
  expect(await numbers.idsAfter('an')).toEqual([]);
});

test('a read that gets no answer holds up no other', async () => {
  const entry = numbers.of('bob');
  await entry.set([1]);
  jest.spyOn(keyValue, 'get').mockReturnValueOnce(new Promise(() => {}));
  void entry.get();
  expect(await entry.get()).toEqual([1]);
});

test('what cannot be read is set aside, and goes when the rest does', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  await keyValue.set('numbers:carl', '[1,');
  expect(await numbers.of('carl').get()).toBeNull();
  expect(await keyValue.get('unreadable:numbers:carl')).toBe('[1,');
  expect(warn).toHaveBeenCalledTimes(1);
  // This also covers names that start with "unreadable:numbers:".
  await numbers.clear?.();
  expect(await keyValue.keys('')).toEqual([]);
});

test('the names of secrets have only the characters that phones allow', async () => {
  await storedSecret('key.v1.', 'account').of('ann@home', 'a_b', '2').set('secret');
  expect(await secrets.get('key.v1.ann_home.a_b.2')).toBe('secret');
});
