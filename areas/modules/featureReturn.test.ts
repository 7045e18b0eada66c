/*
 * Sends targets and payloads through the module's side, `openCoreRoute`, and feeds what arrives to
 * `takeFeatureReturn`, so both ends must agree on the format. The results are a route and what was
 * left in the inbox.
 */
import { openCoreRoute } from '@/navigation/feature/coreNavigation';
import { inbox } from '@/navigation/inbox';
import { takeFeatureReturn } from './featureReturn';

const contact = { contactUid: ' 7 ', conversationId: '' };

/** What the main app gets when a module returns to it. */
async function handBack(target: string, payload?: unknown) {
  // The inbox is shared, so leftovers of an earlier call could pass for results of this one.
  inbox.clear();
  let arrived: [string, string] = ['', ''];
  await openCoreRoute({ openBaseRoute: async (...sent) => (arrived = sent) }, target, payload);
  return takeFeatureReturn(...arrived);
}

test('a feature leads to destinations that the app knows, and to a chat', async () => {
  expect(await handBack('messages', contact)).toBe('/(tabs)/messages');
  expect(inbox.look('pendingMessageContactUid')).toBe('7');
  expect(await handBack(' Calls ', null)).toBe('/(tabs)/calls');
  // Every object inherits `toString`, so a bare lookup in the routes would find a function instead
  // of falling back to the services.
  expect(await handBack('toString')).toBe('/(tabs)/services');
  expect(takeFeatureReturn('messages', '{broken')).toBe('/(tabs)/messages');
  expect(inbox.look('pendingMessageContactUid')).toBeNull();
  await expect(openCoreRoute(null, 'calls')).rejects.toThrow('navigation bridge unavailable');
});

// The reference may come in an object, as bare text or not at all; a missing one reads back as
// null.
test.each([
  [{ receivableRef: 'R-1' }, 'R-1'],
  ['R-2', 'R-2'],
  [{}, null],
])('the wallet opens at the receivable of %j', async (payload, reference) => {
  expect(await handBack('cofra', payload)).toBe('/(tabs)/services');
  expect(inbox.look('pendingOpenCofra')).toBe(true);
  expect(inbox.look('pendingCofraReceivableRef')).toBe(reference);
});
