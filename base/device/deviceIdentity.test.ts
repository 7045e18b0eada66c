/*
 * Checks that callers share one stored device id, and that facts the platform doesn't give become
 * null or fall back to another.
 */
import { application } from '@/platform/app/application';
import { ORVANTA_DEVICE_ID_KEY } from '../storedKeys';
import { ensureOrvantaDeviceId, getOrvantaDeviceContext } from './deviceIdentity';

test('an install gets one id, however many ask for it first', async () => {
  // Blanks count as no id. Both calls then start before one is stored, so without `singleFlight`
  // each could draw its own.
  await ORVANTA_DEVICE_ID_KEY.set('  ');
  const ids = await Promise.all([ensureOrvantaDeviceId(), ensureOrvantaDeviceId()]);
  expect(ids[0]).toMatch(/^[\da-f]{32}$/);
  expect([ids[1], await ensureOrvantaDeviceId()]).toEqual([ids[0], ids[0]]);

  await ORVANTA_DEVICE_ID_KEY.set(' kept ');
  expect(await ensureOrvantaDeviceId()).toBe('kept');
});

test('what the platform cannot tell is null', async () => {
  // Without a model name, the model's id is used.
  Object.assign(application, {
    modelName: '',
    readInstallationId: () => Promise.reject(new Error('not allowed')),
  });
  expect(await getOrvantaDeviceContext()).toMatchObject({
    platformInstallationId: null,
    model: 'M1',
    deviceClass: 'phone',
  });
});
