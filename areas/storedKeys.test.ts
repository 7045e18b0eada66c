/*
 * Guards the central list of stored keys against the folders on disk, and checks what the end of a
 * session removes. The first test finds key files by their path, so a new area that isn't listed
 * fails here.
 */
import { existsSync, readdirSync } from 'node:fs';

import { saveSession } from '@/navigation/resumableFlow';
import { lastRouteKey } from '@/navigation/storedKeys';
import { keyValue } from '@/platform/storage/keyValue';
import { contactsKey } from './people/storedKeys';
import { clearStored, storedKeys } from './storedKeys';

test('the list has the keys of each part', () => {
  const parts = readdirSync('areas')
    .map((part) => `areas/${part}/storedKeys`)
    .filter((path) => existsSync(`${path}.ts`));
  // Without this, a wrong working directory or path would find no files and the test would pass on
  // nothing.
  expect(parts).toContain('areas/people/storedKeys');
  const keys = parts.flatMap((path) => Object.values(require(`@/${path}`)));
  expect(keys.filter((key) => !storedKeys.includes(key as never))).toEqual([]);
});

test('the end of a session leaves what belongs to the account or the phone', async () => {
  await lastRouteKey.set('/cofra');
  // Its name resembles that of the last route, so clearing must not take neighbours along.
  await keyValue.set('orvanta:lastRouteOfAnotherKind', 'stays');
  await saveSession('auth', 'code', { phone: '0803' });
  await contactsKey.of('ann').set([]);
  await clearStored('session');
  expect(await keyValue.keys('')).toEqual([
    'orvanta:lastRouteOfAnotherKind',
    'orvanta:contacts:v1:ann',
  ]);
});
