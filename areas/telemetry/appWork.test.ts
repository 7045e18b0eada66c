/*
 * Checks the path of an uncaught error from the platform's handler through the telemetry work into
 * the stored queue. The user has no session token, so the reports stay queued where the test can
 * read them.
 */
import { type AppNow, runWork } from '@/areas/account/work/workItem';
import { failUncaught } from '@/platform/app/uncaughtErrors.memory';
import { keyValue } from '@/platform/storage/keyValue';
import { useAppStore } from '@/store/appStore';
import { createTelemetryWork } from './appWork';

test('an error that ends the app is kept with the place where it happened', async () => {
  useAppStore.getState().setUser({ uid: 'ada', ovUserId: 'ada' });
  const work = runWork([createTelemetryWork().errorReporting]);
  // The second path replaces the first, so each error must be reported once, with the later
  // screen.
  for (const path of ['/(tabs)/calls', '/(tabs)/comms']) work.update({ path } as AppNow);
  failUncaught(new RangeError('Too deep'), true);
  failUncaught({ message: 'No such row', code: '42501' }, false);
  failUncaught(undefined, false);
  // Nobody hands out the promise of the report, so the test waits for the write.
  await new Promise((resolve) => setTimeout(resolve, 5));
  const stored = await keyValue.get('@orvanta:diagnostics:pending:ada');
  // No area was ever entered, so Messages comes from the path.
  const where = { screen: '/(tabs)/comms', area: 'Messages', precedingDurationSeconds: 0 };
  expect(JSON.parse(stored ?? '')).toMatchObject([
    { ...where, eventType: 'crash', severity: 'fatal', errorName: 'RangeError' },
    { ...where, eventType: 'error', severity: 'error', message: 'No such row' },
    { ...where, message: 'Unknown application error' },
  ]);
});
