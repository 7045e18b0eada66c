/*
 * Stands in for the call server in tests, with all records in memory. Each phone gets its own set
 * of server functions, bound to its user and its line, but all sets work on the same calls and
 * watchers. Every change goes through `store`, which replaces the record and tells the watchers at
 * once, so one phone's request reaches the others as a change of the record. The line decides
 * whether requests arrive, whether their answers come back and whether changes are heard.
 */
import {
  type CallRecord,
  type CallStatus,
  isFinalCallStatus,
  isUnanswered,
} from '@/contract/calls';
import { memoryRoomToken, peopleIn } from '@/platform/calls/mediaRoom.memory';
import { denormalizeCall, normalizeCall, occupies } from '../../records/callRecord';
import { CallGlareCollisionError } from '../../records/callsRepository';
import type { CallServer } from '../callEngine.types';
import type { TestClock } from './testClock';

/**
 * In ms. An unanswered call stops being live this long after it was created, though its status
 * stays as it is.
 */
const ringTime = 45_000;

/** Between one phone and the server. Without answers, the server still does what it is asked. */
export interface Line {
  carries: 'everything' | 'requests' | 'nothing';
}

/**
 * A server for engines in the same test. It follows the rules of the real one. The members are those of
 * the only group.
 */
export function createExchange(clock: TestClock, members: string[] = []) {
  // A map keeps a key's place when its value is replaced, so the calls stay in the order of their
  // creation, and each `find` below meets the oldest first.
  const calls = new Map<string, CallRecord>();
  const watchers = new Set<(call: CallRecord) => void>();
  /** The phone that has answered, by call. */
  const answeredOn = new Map<string, Line>();

  // Makes a new record instead of changing the old one, so records handed out earlier keep their
  // values. The watchers are copied because one of them may stop watching, or another start, while
  // they are being told.
  function store(call: CallRecord, change: Partial<CallRecord>): CallRecord {
    const changed = { ...call, ...change };
    calls.set(call.callId, changed);
    for (const watcher of [...watchers]) watcher(changed);
    return changed;
  }

  // Only unanswered calls expire. One created at 0 is live at 44,999 ms and no longer at 45,000.
  const isLive = (call: CallRecord) =>
    !isFinalCallStatus(call.status) &&
    (!isUnanswered(call) || Number(call.expiresAt) > clock.now());

  const isOf = (userId: string) => (call: CallRecord) =>
    [call.callerOvUserId, call.calleeOvUserId].includes(userId);

  const liveCallOf = (userId: string) =>
    [...calls.values()]
      .filter(isOf(userId))
      .find((call) => isLive(call) && occupies(userId, call)) ?? null;

  const answersOf = (me: string, phone: Line): CallServer => ({
    requireRelationship: async () => {},
    getPresence: async () => null,
    getLiveCall: async (userId) => liveCallOf(userId),
    async createCall(newCall) {
      // A live call between the same two people, whoever placed it, collides with the new one. An
      // answered call that came from an invitation doesn't count.
      const rival = [...calls.values()]
        .filter((call) => isLive(call) && (isUnanswered(call) || !call.invitedBy))
        .find((call) => isOf(newCall.caller.ovUserId)(call) && isOf(newCall.callee.ovUserId)(call));
      if (rival) throw new CallGlareCollisionError(rival);
      const isDirect = !newCall.roomName && !newCall.metadata;
      // Only a plain call is refused while this person is occupied. One with a room name or
      // metadata passes, so people can be added to a running call.
      if (isDirect && liveCallOf(me)) throw Object.assign(new Error('Not yet.'), { code: '42501' });
      const times = { createdAt: clock.now(), expiresAt: clock.now() + ringTime };
      return store(denormalizeCall({ ...normalizeCall(newCall) }), times);
    },
    getGroupMembers: async () => members.map((ovUserId) => ({ ovUserId, name: ovUserId })),
    getCall: async (callId) => calls.get(callId) ?? null,
    getPlacedCalls: async (userId, room) =>
      [...calls.values()].filter((one) => one.callerOvUserId === userId && one.roomName === room),
    watchCall(callId, onChange) {
      const watcher = (call: CallRecord) => {
        if (call.callId === callId) onChange(call);
      };
      watchers.add(watcher);
      return () => watchers.delete(watcher);
    },
    async answerCall(callId, userId) {
      const call = calls.get(callId);
      const isRinging = call && isUnanswered(call) && isLive(call);
      if (!isRinging || call.calleeOvUserId !== userId) return null;
      // The line object itself identifies the phone, so two phones of the same user can be told
      // apart when a call is ended with `answeredHere`.
      answeredOn.set(callId, phone);
      return store(call, { status: 'connecting' });
    },
    async enterGroupCall(groupId) {
      // A group call can only be entered while its caller is in the room, even if its record is
      // still live.
      const running = [...calls.values()].find(
        (call) =>
          call.groupId === groupId &&
          isLive(call) &&
          peopleIn(call.roomName).some(({ identity }) => identity === call.callerOvUserId),
      );
      if (!running || isOf(me)(running)) return null;
      // The id is built from room and person, so entering the same room again overwrites that
      // person's record instead of adding another.
      const callId = `${running.roomName} again for ${me}`;
      return store({ ...running, callId }, { calleeOvUserId: me, status: 'connecting' });
    },
    async confirmConnected(callId) {
      const call = calls.get(callId);
      // A second confirmation returns null and leaves the first `connectedAt` alone.
      return call?.status === 'connecting'
        ? store(call, { status: 'connected', connectedAt: clock.now() })
        : null;
    },
    async terminateCall(callId, { status, reason, by, endedAt = clock.now(), onlyIf }) {
      const call = calls.get(callId);
      if (!call) throw new Error('This call is not yours to end.');
      // With `deserted`, the call goes on while this person is in its room. With `answeredHere`,
      // it goes on unless this very phone answered. Without a condition, nothing holds the end
      // back.
      const isElsewhere =
        onlyIf === 'deserted'
          ? peopleIn(call.roomName).some(({ identity }) => identity === me)
          : onlyIf === 'answeredHere' && answeredOn.get(callId) !== phone;
      // Ending a finished call again changes nothing, so the first reason and time stay and a
      // repeated request does no harm.
      if (isFinalCallStatus(call.status) || isElsewhere) return call;
      // An answered call can only become `ended`, and an unanswered one only something else.
      // Declining a connected call therefore throws.
      if ((status === 'ended') === isUnanswered(call)) throw new Error('This does not fit.');
      const end = { status, terminationReason: reason, terminatedBy: by, endedAt };
      return store(call, end);
    },
    getRoomToken: async (room) => memoryRoomToken({ room, identity: me }),
    announceCall: async () => {},
    announceEnd: async () => {},
  });

  /** The server, as a phone reaches it over its line. */
  function serverOf(me: string, line: Line): CallServer {
    const { watchCall, announceCall, announceEnd, ...requests } = answersOf(me, line);
    const carry =
      (ask: (...given: never[]) => Promise<unknown>) =>
      async (...given: never[]) => {
        // Here the server never hears of the request. With `requests`, it has already acted when
        // the same error is thrown, so the phone can't tell the two cases apart.
        if (line.carries === 'nothing') throw new Error('Network request failed');
        const answer = await ask(...given);
        if (line.carries === 'requests') throw new Error('Network request failed');
        return answer;
      };
    const carried = Object.entries(requests).map(([name, ask]) => [name, carry(ask)]);
    return {
      ...(Object.fromEntries(carried) as typeof requests),
      announceCall,
      announceEnd,
      // The line is looked at for each change, so a test can cut it at any time. Changes missed
      // meanwhile aren't delivered later, unless `repeatAll` or a new change sends the record
      // again.
      watchCall: (callId, onChange) =>
        watchCall(callId, (call) => line.carries === 'everything' && onChange(call)),
    };
  }

  return {
    serverOf,
    /** All calls, oldest first. */
    calls: () => [...calls.values()],
    endings: (): [CallStatus, string][] =>
      [...calls.values()].map(({ status, terminationReason }) => [status, terminationReason]),
    /** The call that is ringing for a person. */
    ringingFor(userId: string): CallRecord {
      const call = [...calls.values()].find(
        (one) => one.calleeOvUserId === userId && isUnanswered(one) && isLive(one),
      );
      if (!call) throw new Error(`Nobody calls ${userId}.`);
      return call;
    },
    /** Sends all records again, as unreliable networks do. */
    repeatAll() {
      // Storing under an existing key adds no entry, so the loop meets each record once.
      for (const call of calls.values()) store(call, {});
    },
  };
}
