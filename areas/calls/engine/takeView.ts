/*
 * Brings the state of a call in line with each new view of its room. The people in the view are
 * compared with those shown before, the new state is published, and then arrivals and departures
 * are acted on with notices, readiness and a wait for those who dropped out. `goodbyes` separates
 * people who left on purpose from those who lost the line. When the wait runs out, the person is
 * added there and the current view is taken once more.
 */
import { isFinalCallStatus } from '@/contract/calls';
import type { ConnectionQuality, RoomPerson, RoomView } from '@/platform/calls/mediaRoom.types';
import type { CallPerson } from '../records/callRecord';
import { later, log, show, showNotice, stateOf } from './call';
import type { Call, CallEngineState } from './callEngine.types';
import { returnToRoom } from './callRoom';
import { isWeak } from './health/notices';
import { explainDeparture } from './health/peerHealth';
import { markConnected } from './markConnected';
import { forgetInvitee } from './participants/participants';
import { announceReadiness } from './readiness';

/** In ms. Until then, people who have lost the line are expected back. */
const longestAbsence = 60_000;

/** Handles every change in the room. */
export function takeView(call: Call, seen: RoomView): void {
  if (call.isOver) return;
  const view = { ...seen, others: seen.others.map((person) => withOwnName(call, person)) };
  // Read before `show`, because arrivals, departures and the notices below are all differences
  // from this state.
  const before = stateOf(call);
  const arrived = missingIn(before.callParticipants, view.others);
  // Whoever is back has not left any more. This comes before `companyOf`, which reads the
  // goodbyes, and lets a later disappearance count as a dropped line again.
  for (const { identity } of arrived) call.goodbyes.delete(identity);
  show(call, {
    contact: companyOf(call, view.others),
    networkStatus: view.connection === 'connected' ? 'stable' : 'reconnecting',
    callQuality: view.quality,
    videoRecovering: isRecovering(before, view),
    localVideoTrack: view.ownCamera,
    cameraFacing: view.cameraFacing,
    isScreenSharing: view.isSharingScreen,
    callParticipants: view.others,
  });
  const { networkStatus } = stateOf(call);
  if (networkStatus !== before.networkStatus) log(call, `room_${view.connection}`);
  noticeQuality(call, before.callQuality, view.quality);
  if (arrived.length) {
    // When more people join, they say so themselves.
    const isPair = !call.contact.isGroup && view.others.length === 1;
    if (isPair && view.connection === 'connected') showNotice(call, 'You are both connected now.');
    // Those who have just arrived can't have heard the earlier announcement.
    announceReadiness(call);
  }
  // With the arguments swapped, this gives the people who were shown before and are gone now.
  for (const person of missingIn(view.others, before.callParticipants)) {
    call.readiness.delete(person.visit);
    forgetInvitee(call, person.identity);
    // While this phone reconnects, it can't tell who else is there.
    const hasDropped = view.connection === 'connected' && !call.goodbyes.has(person.identity);
    if (!hasDropped) continue;
    // The timer isn't cancelled if the person returns; `giveUpOn` checks that when it runs.
    later(call, longestAbsence, () => giveUpOn(call, person));
    explainDeparture(call, person);
    if (person.camera && !view.others.length) show(call, { videoRecovering: true });
  }
  markConnected(call);
  if (view.connection === 'lost') returnToRoom(call);
}

/** From an interruption until all cameras that are on can be seen. */
function isRecovering({ videoRecovering }: CallEngineState, view: RoomView): boolean {
  if (view.connection !== 'connected') return true;
  // A stable connection never starts a recovery here, it only lets one go on: while a camera is
  // still awaited, or while nobody else is there.
  return videoRecovering && (view.isVideoAwaited || !view.others.length);
}

/** The room knows only the names of the profiles. */
export const withOwnName = ({ engine }: Call, person: RoomPerson): RoomPerson => ({
  ...person,
  name: engine.nameOf(person.identity, person.name),
});

const isAmong = (people: RoomPerson[], userId: string): boolean =>
  people.some(({ identity }) => identity === userId);

function giveUpOn(call: Call, { identity }: RoomPerson): void {
  const view = call.room.view();
  // Compares identities, since somebody who has returned may have a new visit.
  if (isAmong(view.others, identity)) return;
  call.goodbyes.add(identity);
  // Nobody needs to have moved in the room: the new goodbye alone can make `companyOf` choose
  // another contact.
  takeView(call, view);
}

/** After the other of two people has left those who were added, the call is with these. */
function companyOf(call: Call, others: RoomPerson[]): CallPerson | null {
  const { contact, record, goodbyes } = call;
  const [first] = others;
  if (!first) return stateOf(call).contact;
  const hasLeft =
    goodbyes.has(contact.ovUserId) || (record !== null && isFinalCallStatus(record.status));
  // If Ann called Bob, Bob added Cid and then left, the contact becomes Cid. A group stays the
  // contact whoever leaves.
  if (contact.isGroup || !hasLeft || isAmong(others, contact.ovUserId)) return contact;
  return { ovUserId: first.identity, name: first.name };
}

/**
 * Returns those of `others` whose visit isn't among `some`, so the order of the arguments decides
 * between arrivals and departures.
 */
const missingIn = (some: RoomPerson[], others: RoomPerson[]): RoomPerson[] =>
  others.filter(({ visit }) => !some.some((person) => person.visit === visit));

function noticeQuality(call: Call, before: ConnectionQuality, now: ConnectionQuality): void {
  if (before === now) return;
  if (now === 'poor') {
    showNotice(call, 'Your internet connection is weak. Call quality may be affected.');
  } else if (now === 'lost') {
    showNotice(call, 'Your internet connection has been lost. Trying to reconnect…');
  } else if (now === 'good' && isWeak(before)) {
    // Good quality is only worth a notice after a weak one, not after every change.
    showNotice(call, 'Your internet connection has improved.');
  }
}
