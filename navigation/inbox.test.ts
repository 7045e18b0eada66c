/*
 * Checks that requests are handed over once, that related ones replace each other, and that stored
 * ones stay until taken.
 */
import { keyValue } from '@/platform/storage/keyValue';
import { inbox, keptInbox } from './inbox';

// All tests share one store, so a request left untaken would reach the next test.
afterEach(inbox.clear);

test('a thing is taken once, also by a part that is there already', () => {
  const taken: unknown[] = [];
  const look = () => taken.push(inbox.take('pendingOpenCofra'));
  // Taking changes the store, which calls this listener again. Looking first ends that: the second
  // run finds nothing and adds no null to `taken`.
  const end = inbox.onChange(() => inbox.look('pendingOpenCofra') && look());
  inbox.leave({ pendingOpenCofra: true, pendingCofraView: 'home' });
  end();
  look();
  expect(taken).toEqual([true, null]);
  expect(inbox.take('pendingCofraView')).toBe('home');
});

test('a newer call or chat brings nothing of the older one', () => {
  inbox.leave({ pendingCallId: 'c1', pendingCallAction: 'answer' });
  inbox.leave({ pendingMessageConvId: 'g1', pendingMessageId: 'm1' });
  // Names no action, yet removes 'answer', because both names belong to one group.
  inbox.leave({ pendingCallId: 'c2' });
  inbox.leave({ pendingMessageContactUid: 'bob' });
  expect(inbox.look('pendingCallAction')).toBeNull();
  expect(inbox.look('pendingMessageConvId')).toBeNull();
  expect(inbox.look('pendingMessageId')).toBeNull();
});

test('a request for a feature waits on the phone, until it is taken', async () => {
  const name = 'BROVIK_PENDING_NOTIFICATION_TARGET';
  await keptInbox.leave(name, 'business_market');
  expect(await keyValue.get(name)).toBe('business_market');
  expect(await keptInbox.take(name)).toBe('business_market');
  expect(await keptInbox.take(name)).toBeNull();
});
