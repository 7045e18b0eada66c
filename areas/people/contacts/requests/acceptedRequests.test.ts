/*
 * Runs `receiveAcceptedContactRequests` against a mocked server that gives the same events to
 * every request. The ids that are sent back gather in `acknowledged`, which is reset with the
 * session before each test.
 */
import { useAppStore } from '@/store/appStore';
import { markLocalRelationshipTerminated } from '../../relationships/terminationCutoffs';
import { loadLocalContacts, removeLocalContactForEndedRelationship } from '../localContacts';
import { receiveAcceptedContactRequests } from './acceptedRequests';

/**
 * Only the first event is usable: the second names the owner, the third has no id.
 */
const events = [
  { id: 'a', ovUserId: 'ann', relationshipId: 'r1', acceptedAt: '2027-01-01T10:00:00Z' },
  { id: 'b', ovUserId: 'me', relationshipId: 'r2' },
  { id: '', ovUserId: 'bob' },
];

let acknowledged: string[][];
const signIn = (apiSessionToken: string) =>
  useAppStore.getState().setUser({ uid: 'me', ovUserId: 'me', apiSessionToken });

beforeEach(() => {
  acknowledged = [];
  signIn('token');
  jest.spyOn(globalThis, 'fetch').mockReset();
  jest.mocked(fetch).mockImplementation(async (_url, options) => {
    // Only acknowledgements have a body.
    if (options?.body) acknowledged.push(JSON.parse(String(options.body)).ids);
    return Response.json({ ok: true, events });
  });
});

test('an acceptance counts once, unless it is newer than the end of the relationship', async () => {
  // Started together, both calls share one run, hence the single acknowledgement.
  const runs = [receiveAcceptedContactRequests('me'), receiveAcceptedContactRequests('me')];
  expect(await Promise.all(runs)).toEqual([1, 1]);
  expect(acknowledged).toEqual([['a']]);
  expect(await loadLocalContacts('me')).toMatchObject([{ ovUserId: 'ann' }]);

  await removeLocalContactForEndedRelationship('me', 'ann');
  // The event was processed before, so the removed contact stays away, yet it is acknowledged
  // again.
  expect(await receiveAcceptedContactRequests('me')).toBe(0);
  await markLocalRelationshipTerminated('me', 'ann', 'r1', Date.parse('2027-01-02'));
  expect(await receiveAcceptedContactRequests('me')).toBe(0);
  expect(acknowledged).toHaveLength(3);
  // Now the end lies before the acceptance of 1 January, so the same event counts again.
  await markLocalRelationshipTerminated('me', 'ann', 'r1', Date.parse('2026-12-31'));
  expect(await receiveAcceptedContactRequests('me')).toBe(1);
});

test('a run ends with its session and acknowledges nothing', async () => {
  const run = receiveAcceptedContactRequests('me');
  // Changes the session while the request is still under way.
  signIn('another token');
  expect(await run).toBe(0);
  expect(acknowledged).toEqual([]);
  signIn('');
  expect(await receiveAcceptedContactRequests('me')).toBe(0);
  expect(fetch).toHaveBeenCalledTimes(1);
});
