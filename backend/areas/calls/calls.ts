/*
 * Gets calls to ring on other phones, tells phones when a call ends, and hands out tokens for call
 * rooms. A new call reaches `ring` from two directions, a database notification and the request of
 * the caller's phone, and a shared set of names keeps the push from going out twice. A timer also
 * notes who is present in the rooms. Requests about a call first look it up as one of the person's
 * own, and then judge it by its stored status and expiry.
 */
import { announceCall, announceCallEnd, roomToken } from '../../../contract/calls';
import { describeFailure } from '../../hosted/failures';
import type { Answer } from '../answer';
import { type Area, type Backend, Refusal } from '../area';
import { callsPanel } from './callsPanel';

interface AnnouncedCall {
  callId: string;
  caller: string;
  receiver: string;
  callerName: string;
  groupId: string;
  callerAvatar: string;
  isVideo: boolean;
  status: string;
  expiresAt: string;
}

/**
 * A group's name takes the place of the caller's, if the call has one. `to_json` with `#>> '{}'`
 * yields the time as ISO text without quotes, which `new Date` can read.
 */
const callSql = `
  select call_id as "callId", caller_user_id as caller, receiver_user_id as receiver,
    coalesce(ov_calls.metadata ->> 'group_name', from_name) as "callerName",
    coalesce(ov_calls.metadata ->> 'group_id', '') as "groupId",
    coalesce(photo_url, '') as "callerAvatar", is_video as "isVideo",
    ov_calls.status, to_json(expires_at) #>> '{}' as "expiresAt"
  from ov_calls join ov_users on ov_users.id = caller_user_id
  where call_id = $1`;

/**
 * The status alone isn't enough: a call can still be stored as `ringing` after its time has run
 * out.
 */
const isRinging = ({ status, expiresAt }: AnnouncedCall) =>
  ['dialing', 'ringing'].includes(status) && new Date(expiresAt) > new Date();

/** Ended before the called person answered. */
const unanswered = ['cancelled', 'missed'];

/** In ms. As often as phones in a call report. */
const notingInterval = 20_000;

/** On a bad line, a phone may be in its call's room although its reports don't arrive. */
async function notePeopleInRooms({ database, peopleInRooms }: Backend): Promise<void> {
  const people = peopleInRooms();
  if (!people.length) return;
  // The two arrays are paired by position, so they must come from the same list. `distinct`
  // matters because PostgreSQL refuses to update one row twice in a single upsert.
  // `excluded.seen_at` is the column's default, as the insert gives no value.
  await database.query(
    `insert into people_in_calls (user_id, room_name)
     select distinct person, room from unnest($1::uuid[], $2::text[]) present (person, room)
     where person in (select id from ov_users)
     on conflict (user_id, room_name) do update set seen_at = excluded.seen_at`,
    [people.map(({ identity }) => identity), people.map(({ room }) => room)],
  );
}

function answerCalls(answer: Answer, backend: Backend): void {
  const { database, pushes, issueRoomToken } = backend;

  async function findOwnCall(callId: string, me: string): Promise<AnnouncedCall> {
    const [call] = await database.query<AnnouncedCall>(callSql, [callId]);
    // An unknown call and a call of other people get the same refusal, so the answer doesn't
    // reveal which one it was.
    if (!call || ![call.caller, call.receiver].includes(me)) {
      throw new Refusal(404, 'no_such_call', 'You have no such call.');
    }
    return call;
  }

  // Kept in this process's memory, so it is empty again after a restart.
  const pushed = new Set<string>();

  /** Sends it once, or again after a failure. By then, it is no news any more. */
  async function pushOnce(name: string, until: Date, send: () => Promise<unknown>): Promise<void> {
    const remaining = until.getTime() - Date.now();
    if (remaining < 0 || pushed.has(name)) return;
    // Noted before sending, so that a second request during the sending is already turned away. A
    // failure takes the name out again and passes the error on, which makes another try possible.
    pushed.add(name);
    // Once the time is up, the check above refuses the push anyway, so the name can go. `unref`
    // keeps the timer from holding the process open.
    setTimeout(() => pushed.delete(name), remaining).unref();
    await send().catch((error) => {
      pushed.delete(name);
      throw error;
    });
  }

  /** Whether the server hears of the call first or its caller's phone asks for it. */
  async function ring(call: AnnouncedCall): Promise<void> {
    const expiresAt = new Date(call.expiresAt);
    const push = { type: 'incoming_call', ...describe(call) };
    await pushOnce(`ring ${call.callId}`, expiresAt, () =>
      pushes.send(call.receiver, push, { isUrgent: true, expiresAt }),
    );
  }

  async function ringNew(callId: string): Promise<void> {
    const [call] = await database.query<AnnouncedCall>(callSql, [callId]);
    // Looked up afresh, because the call may have ended between the notification and now.
    if (call && isRinging(call)) await ring(call);
  }

  // What it misses is rung when the caller's phone asks for it.
  const warn = (error: unknown) => console.error(`A call did not ring: ${describeFailure(error)}`);
  // No request waits for this, so errors are caught and logged both for the listening itself and
  // for each call.
  database.listen('new_calls', (callId) => callId && void ringNew(callId).catch(warn)).catch(warn);

  setInterval(() => {
    notePeopleInRooms(backend).catch((error: unknown) =>
      console.error(`Who is in a call was not noted: ${describeFailure(error)}`),
    );
  }, notingInterval).unref();

  answer(roomToken, async ({ roomName: room }, { me }) => {
    // Membership and name come from one query: no row means that the person is unknown or not in
    // that room.
    const [person] = await database.query<{ name: string }>(
      'select display_name as name from ov_users where id = $1 and is_in_room(id, $2)',
      [me, room],
    );
    if (!person) throw new Refusal(403, 'not_in_call', 'You are not in this call.');
    return { token: issueRoomToken({ room, identity: me, name: person.name }) };
  });

  answer(announceCall, async ({ callId }, { me }) => {
    const call = await findOwnCall(callId, me);
    if (call.caller !== me || !isRinging(call)) {
      throw new Refusal(409, 'not_calling', 'This call does not ring.');
    }
    await ring(call);
  });

  answer(announceCallEnd, async ({ toUid, callId, reason }, { me }) => {
    const call = await findOwnCall(callId, me);
    const isCaller = call.caller === me;
    const other = isCaller ? call.receiver : call.caller;
    // Whoever answers or declines silences their own other phones.
    const told = toUid === me ? me : other;
    // `toUid` must follow the spread, which brings along the receiver's id under the same name.
    const push = { reason, ...describe(call), toUid: told };
    // Only a caller's unanswered call counts as missed. The stored status decides, not the given
    // reason, so the database must know of the end before this request arrives.
    if (isCaller && told === other && unanswered.includes(call.status)) {
      const title = call.isVideo ? 'Missed video call' : 'Missed audio call';
      const body = `Missed call from ${call.callerName}`;
      const missed = { type: 'call_missed', ...push, title, body };
      // Perhaps the two are in contact no more.
      const until = new Date(Date.parse(call.expiresAt) + 3_600_000);
      // The name of the push holds the call's id, so repeated reports of the same end show one
      // missed call. They are accepted until an hour, or 3,600,000 ms, after the call's expiry.
      await pushOnce(`missed ${callId}`, until, () =>
        pushes.send(told, missed, { isUrgent: true }),
      );
    } else {
      // Later, no phone rings any more.
      const expiresAt = new Date(call.expiresAt);
      // Not limited to one sending, unlike the missed call: each report of an end is passed on
      // until the call expires.
      await pushes.send(told, { type: 'call_ended', ...push }, { isUrgent: true, expiresAt });
    }
  });
}

/** Push data can only contain texts. */
const describe = ({ caller, receiver, isVideo, ...call }: AnnouncedCall) => ({
  ...call,
  isVideo: String(isVideo),
  fromUid: caller,
  toUid: receiver,
});

export const calls: Area = {
  answerPaths: answerCalls,
  panels: [callsPanel],
};
