/*
 * Checks that the names of a person's contacts reach the native call service, and are gone after
 * the stop even if they were still being read at that moment.
 */
import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import { upsertLocalContact } from '@/areas/people/contacts/localContacts';
import { callService } from '@/platform/calls/callService';
import { followContactNames } from './contactNames';

jest.mock('@/server/client', () => ({ supabase: {} }));

test('whoever signs out while the phone reads their contacts leaves no names on it', async () => {
  const ovUserId = '11111111-1111-4111-8111-111111111111';
  await upsertLocalContact('me', { ovUserId, name: 'Mama' });
  let names: object = {};
  callService!.setContactNames = async (given) => {
    names = given;
  };
  const stop = followContactNames('me');
  // Reads the same, and so ends after it.
  await loadPhoneAuthoritativeContacts('me');
  expect(names).toEqual({ [ovUserId]: 'Mama' });
  stop();
  // Stopped at once, with the reading still under way. Its late result must not put the name back.
  followContactNames('me')();
  await loadPhoneAuthoritativeContacts('me');
  expect(names).toEqual({});
});
