/*
 * Checks when the request lists vibrate and that an answered request stays away, with loading,
 * identities and vibration replaced by mocks. Both tests share one set of lists, so ids seen in
 * the first are still known in the second. Polling starts before each test and is stopped after
 * it.
 */
import { vibrate } from '@/platform/touch/vibration';
import { type ContactRequest, listPendingRequests } from '../../contacts/requests/contactRequests';
import { createRequestLists } from './requestLists';

jest.mock('@/platform/touch/vibration', () => ({ vibrate: jest.fn() }));
jest.mock('../../contacts/requests/contactRequests', () => ({ listPendingRequests: jest.fn() }));
jest.mock('@/areas/account/profiles/usersRepository', () => ({
  getProfileIdentityMetadata: async () => [],
}));

const list = jest.mocked(listPendingRequests);

const requestFrom = (id: string, secondsAgo: number) =>
  ({ id, fromUid: id, toUid: 'me', createdAt: Date.now() - secondsAgo * 1000 }) as ContactRequest;

function serve(incoming: ContactRequest[]) {
  // The rows go to the incoming list alone; the outgoing one stays empty.
  list.mockImplementation(async (_owner, direction) => (direction === 'incoming' ? incoming : []));
}

jest.mock('@/server/access', () => ({ hasOnlineAccess: () => true }));

const requests = createRequestLists('me');
let stop = () => {};

beforeEach(() => {
  serve([]);
  stop = requests.poll(() => {});
});
afterEach(() => stop());

test('the phone vibrates once for a request that has just come in', async () => {
  const { refresh } = requests;
  // At 11 seconds this request is past the limit of 10 and stays silent, while the later one, at
  // 9, counts as news. The last refresh finds both ids already seen, so the count stays at one.
  const old = requestFrom('old', 11);
  serve([old]);
  await refresh();
  expect(vibrate).not.toHaveBeenCalled();
  serve([requestFrom('new', 9), old]);
  await refresh();
  await refresh();
  expect(vibrate).toHaveBeenCalledTimes(1);
});

test('an answered request does not come back with an answer that was under way', async () => {
  const { incoming, refresh } = requests;
  const request = requestFrom('ann', 60);
  serve([request]);
  await refresh();
  // Started while the request is still being served, but awaited only after the row has been taken
  // out, as happens when the user answers during a poll.
  const late = refresh();
  incoming.change(() => []);
  serve([]);
  await late;
  expect(incoming.store.getState().rows).toEqual([]);
});
