/*
 * Tests the records that the phone keeps about relationships, and the service that asks the
 * server. Replies to fetch are queued by each test, and the clock is fake where expiry, server
 * time or a time limit matters. Storage and the app store are real enough to be read back, so
 * several tests check the stored result and not just the returned one.
 */
import { keyValue } from '@/platform/storage/keyValue';
import { useAppStore } from '@/store/appStore';
import { normalizedContactPresence } from '../presence/contactPresence';
import { loadLocalBlockStates, saveLocalBlockState } from './localBlocks';
import {
  disconnectRelationship,
  getRelationshipPolicy,
  getReturnedIdentityStatus,
  terminateRelationship,
} from './relationshipService';
import { onTerminatedHere, terminateLocalRelationshipContent } from './terminatedHere';
import {
  getLocalTerminationCutoff,
  getLocalTerminationCutoffs,
  markLocalRelationshipTerminated,
  rowTimeMs,
} from './terminationCutoffs';

const now = Date.parse('2027-01-01T10:00:00Z');

// Seconds (1798797600) and milliseconds in a string give the same time. A ts of 0 is a value and
// keeps created_at from being used, while null falls through to sentAt. Unreadable text and an
// empty row give 0.
test.each([
  [{ ts: now / 1000 }, now],
  [{ ts: String(now) }, now],
  [{ created_at: '2027-01-01T10:00:00Z' }, now],
  [{ ts: 0, created_at: '2027-01-01T10:00:00Z' }, 0],
  [{ ts: null, sentAt: now }, now],
  [{ ts: 'some day' }, 0],
  [{}, 0],
])('the time of %j is %d', (row, expected) => {
  expect(rowTimeMs(row)).toBe(expected);
});

test('cutoffs of owners whose ids begin alike stay apart, and unreadable ones hide nothing', async () => {
  await markLocalRelationshipTerminated('me', 'ann', '', now);
  // 'abc' is no usable time, yet a cutoff above 0 must come out of it, as the last check shows.
  await markLocalRelationshipTerminated('me too', 'bob', 'r1', 'abc');
  jest.spyOn(console, 'warn').mockImplementation();
  // Broken JSON, written past the functions that normally store cutoffs.
  await keyValue.set('orvanta:relationship:terminated-local:v1:me:carl', '{');
  // Neither bob, who belongs to "me too", nor the unreadable carl may appear here.
  expect(await getLocalTerminationCutoffs('me')).toEqual(new Map([['ann', now]]));
  expect(await getLocalTerminationCutoff('me', 'carl')).toBe(0);
  expect(await getLocalTerminationCutoff('me too', 'bob')).toBeGreaterThan(0);
});

test('a block leaves the phone when its time is over', async () => {
  jest.useFakeTimers({ now });
  const block = { blockId: '', durationMinutes: 60 };
  const save = (contactOvUserId: string, blockedUntil: number) =>
    saveLocalBlockState('me', { ...block, contactOvUserId, blockedUntil });
  await save('ann', now + 1000);
  await save('bob', now + 5000);
  // Replaces ann's first block and moves her to the front, before bob.
  await save('ann', now + 2000);
  const blocked = async () => (await loadLocalBlockStates('me')).map((one) => one.contactOvUserId);
  expect(await blocked()).toEqual(['ann', 'bob']);
  // Exactly the end of ann's second block, which is already too late for her; bob's runs for 3
  // more seconds.
  jest.setSystemTime(now + 2000);
  expect(await blocked()).toEqual(['bob']);
  // Loading must also rewrite the storage, not just filter what it returns.
  expect(await keyValue.get('orvanta:relationship:blocks:v1:me')).not.toContain('ann');
  jest.useRealTimers();
});

describe('the relationship service', () => {
  beforeEach(() => {
    // Without the token or the ovUserId the service would answer without calling fetch.
    useAppStore.getState().setUser({ uid: 'me', ovUserId: 'me', apiSessionToken: 'token' });
    jest.spyOn(globalThis, 'fetch').mockReset();
  });

  // Each reply serves one request, in the order given.
  const answer = (...replies: object[]) => {
    for (const reply of replies) {
      jest.mocked(fetch).mockImplementationOnce(async () => Response.json(reply));
    }
  };

  test('a reply counts only when it says so itself', async () => {
    // The first reply lacks ok and counts as a refusal, whatever it allows. The second has ok but
    // a text where allowed must be a boolean, so it rejects as unreadable.
    answer({ allowed: true, canMessage: true }, { ok: true, allowed: 'yes' });
    expect(await getRelationshipPolicy('ann')).toMatchObject({
      ok: false,
      allowed: false,
      canMessage: false,
      error: 'relationship_policy_unavailable',
    });
    await expect(getRelationshipPolicy('ann')).rejects.toThrow('could not be read');
    expect(await getRelationshipPolicy('  ')).toMatchObject({ ok: false });
    expect(await getReturnedIdentityStatus('ann', '')).toMatchObject({ status: 'unresolved' });
    // The blank id and the empty phone number caused no request.
    expect(fetch).toHaveBeenCalledTimes(2);
  });

  test('a phone whose clock is wrong goes by the time of the server', async () => {
    // The phone is an hour ahead; the date header of the reply tells the server's time.
    jest.useFakeTimers({ now: now + 3_600_000 });
    const headers = { date: new Date(now).toUTCString() };
    jest.mocked(fetch).mockResolvedValueOnce(Response.json({ ok: true }, { headers }));
    await terminateRelationship('ann');
    await markLocalRelationshipTerminated('me', 'ann');
    const cutoff = await getLocalTerminationCutoff('me', 'ann');
    // The header carries whole seconds only, hence the tolerance.
    expect(Math.abs(cutoff - now)).toBeLessThanOrEqual(1000);
    const updated_at = new Date(now).toISOString();
    const presence = { ovUserId: 'ann', uid: 'ann', status: 'online', updated_at };
    // By the phone's own clock the update would be 3,600,000 ms old, far beyond the 75,000
    // allowed, and the status would turn offline. The same object comes back because nothing had
    // to change.
    expect(normalizedContactPresence(presence)).toBe(presence);
    jest.useRealTimers();
  });

  test('disconnecting succeeds when the server knows of it in the end', async () => {
    const refused = { ok: false, error: 'Not now' };
    const disconnected = { ok: true, relationshipState: 'disconnected' };
    const active = { ok: true, relationshipState: 'active' };
    // One reply for the refused request and one for each of the two checks; the second check
    // confirms.
    answer(refused, active, disconnected);
    await disconnectRelationship('ann');
    answer(refused, active, active);
    await expect(disconnectRelationship('ann')).rejects.toThrow('Not now');
  });

  test('a policy that does not come in time is given up', async () => {
    jest.useFakeTimers();
    let signal: AbortSignal | null | undefined;
    // Never settles, so only the time limit can end the request.
    jest.mocked(fetch).mockImplementationOnce((_url, options) => {
      signal = options?.signal;
      return new Promise(() => {});
    });
    const policy = getRelationshipPolicy('ann');
    jest.advanceTimersByTime(12_000);
    await expect(policy).rejects.toThrow('too long');
    // The request itself is aborted, not merely left unanswered.
    expect(signal?.aborted).toBe(true);
    jest.useRealTimers();
  });
});

test('what cannot be deleted at the end of a relationship does not keep the rest', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const deleteCalls = jest.fn(async () => {});
  const stops = [
    onTerminatedHere(() => Promise.reject(new Error('Full'))),
    onTerminatedHere(deleteCalls),
  ];
  // Resolves although the first listener rejects, and the second still gets its call.
  await terminateLocalRelationshipContent('me', 'dan');
  expect(deleteCalls).toHaveBeenCalledWith('me', 'dan');
  // Listeners would otherwise stay registered for later terminations.
  for (const stop of stops) stop();
});
