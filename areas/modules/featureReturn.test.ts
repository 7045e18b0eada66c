import { handOff } from '@/navigation/handOff';
import { openCoreRoute } from './coreNavigation';
import { takeFeatureReturn } from './featureReturn';

const contact = { contactUid: ' 7 ', conversationId: '' };

/** What arrives in the main app when a feature hands back. */
async function handBack(target: string, payload?: unknown) {
  let arrived: [string, string] = ['', ''];
  await openCoreRoute({ openBaseRoute: async (...sent) => (arrived = sent) }, target, payload);
  return takeFeatureReturn(...arrived);
}

test('a feature leads to places that the app knows, and to a chat', async () => {
  const messages = { pathname: '/(tabs)/messages', params: { contactUid: '7' } };
  expect(await handBack('messages', contact)).toEqual(messages);
  expect(await handBack(' Calls ', null)).toEqual({ pathname: '/(tabs)/calls', params: {} });
  expect((await handBack('toString')).pathname).toBe('/(tabs)/services');
  expect(takeFeatureReturn('messages', '{broken').params).toEqual({});
  await expect(openCoreRoute(null, 'calls')).rejects.toThrow('navigation bridge unavailable');
});

test.each([
  [{ receivableRef: 'R-1' }, 'R-1'],
  ['R-2', 'R-2'],
  [{}, ''],
])('the wallet opens at the receivable of %j', async (payload, reference) => {
  handOff.pendingOpenCofra = false;
  expect((await handBack('cofra', payload)).pathname).toBe('/(tabs)/services');
  expect(handOff).toMatchObject({
    pendingOpenCofra: true,
    pendingCofraReceivableRef: reference,
  });
});
