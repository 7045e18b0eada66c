/*
 * Checks that the stored key and the selection on screen agree after restarts and overlapping
 * calls.
 */
import { keyValue } from '@/platform/storage/keyValue';
import { createServiceSelection } from './serviceSelection';

const openWallet = () => {
  const selection = createServiceSelection();
  selection.select('cofra');
  return selection;
};

test('an open wallet comes back after a restart, a closed one does not', async () => {
  const selection = openWallet();
  // A new selection starts at null, as after a restart, so only the stored key can reopen the
  // wallet.
  const restarted = createServiceSelection();
  await restarted.resume();
  expect(restarted.store.getState().selection).toBe('cofra');

  selection.select(null);
  const again = createServiceSelection();
  await again.resume();
  expect(again.store.getState().selection).toBeNull();
});

test('news of a module while the wallet closes does not reopen it', async () => {
  const { resume, select, store } = openWallet();
  // This read may still find 'cofra'; `select(null)` makes it outdated before it can set anything.
  const before = resume();
  select(null);
  await Promise.all([before, resume()]);
  expect(store.getState().selection).toBeNull();
  expect(await keyValue.get('orvanta:lastServiceModule')).toBeNull();
});
