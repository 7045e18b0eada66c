/*
 * Checks how typed numbers are normalized, and when the server is asked who has one. The lookup is
 * mocked, so its calls can be counted.
 */
import { resolveContactIdentity } from '@/areas/people/contacts/contactIdentity';
import { normalizeLocalContact } from '@/areas/people/contacts/contactRecords';
import { findByNumber, normalizeDialPhone } from './dialledNumber';

jest.mock('@/areas/people/contacts/contactIdentity', () => ({ resolveContactIdentity: jest.fn() }));

const resolve = jest.mocked(resolveContactIdentity);

// In the first row "00" becomes "+", and the digits of "234 803 1" follow.
test.each([
  ['00234 803 1', '+2348031'],
  [' +234-803', '+234803'],
  ['0803*1+#', '08031'],
  ['*#', ''],
])('"%s" is called as "%s"', (typed, number) => expect(normalizeDialPhone(typed)).toBe(number));

test('contacts are called without a request, everyone else is looked up', async () => {
  const contacts = [{ name: 'Ann', phone: '0803 1', ovUserId: 'ann' }].map(normalizeLocalContact);
  const find = (typed: string) => findByNumber('me', typed, contacts as never);
  expect(await find('08031')).toMatchObject({ ovUserId: 'ann' });
  expect(resolve).not.toHaveBeenCalled();

  resolve.mockResolvedValue({ ovUserId: 'bob', name: '', phone: '', avatar: '' });
  // The digits 2348031 differ from Ann's 08031, so the server is asked. Bob has no name there and
  // gets the number instead.
  expect(await find('+2348031')).toMatchObject({ ovUserId: 'bob', name: '+2348031' });
  resolve.mockResolvedValue(null);
  expect(await find('*#')).toBeNull();
  expect(resolve).toHaveBeenLastCalledWith('me', { phone: '*#' });
});
