/*
 * Checks the pure rules for shop ids and local phone numbers, without a workspace or server.
 */
import { normalizeBusinessPhoneLocal } from './phoneNumber';
import { ensureStableShopId, nextShopId } from './shopId';

/**
 * The letters of "ab" add up to 97 + 98 = 195, padded to 7195 in the ids below.
 */
const owner = { id: 'ab', name: 'Ada Obi' };

test.each([
  ['', 'Ace Fashion House', 'SHOP-AFH-7195'],
  ['', 'Tunics', 'SHOP-TUN-7195'],
  ['', 'A', 'SHOP-AXX-7195'],
  ['', '★★', 'SHOP-ORV-7195'],
  ['', '', 'SHOP-AOX-7195'],
  [' shop-tun-0042 ', 'Renamed Since', 'SHOP-TUN-0042'],
  ['SHOP-AB-91234', 'Ace Fashion House', 'SHOP-AFH-1234'],
])('with the id "%s", %s is %s', (stored, name, expected) => {
  expect(ensureStableShopId(stored, name, owner)).toBe(expected);
});

test('ids count on, and begin again after the last one', () => {
  expect(nextShopId('SHOP-TUN-0042')).toBe('SHOP-TUN-0043');
  expect(nextShopId('SHOP-TUN-9999')).toBe('SHOP-TUN-0000');
});

// A leading 234 goes only if the number doesn't start with its own dial code: "+233 234 567" keeps
// it.
test.each([
  ['+234 0803 555-0117', '+234', '8035550117'],
  ['0803', '+234', '803'],
  ['+233 24 000', '+233', '24000'],
  ['+233 234 567', '+233', '234567'],
  ['234 803', '+233', '803'],
])('the local digits of %s (%s) are %s', (typed, dial, expected) => {
  expect(normalizeBusinessPhoneLocal(typed, dial)).toBe(expected);
});
