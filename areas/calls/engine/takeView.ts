import type { ConnectionQuality, RoomPerson, RoomView } from '@/platform/calls/mediaRoom.types';
import type { CallPerson } from '../records/callRecord';
import { log, show, showNotice, stateOf } from './call';
import type { Call, CallEngineState } from './callEngine.types';
import { returnToRoom } from './callRoom';
import { isWeak } from './health/notices';
import { explainDeparture } from './health/peerHealth';
import { markConnected } from './markConnected';
import { forgetInvitee } from './participants/participants';
import { announceReadiness } from './readiness';

/** Handles every change in the room. */
export function takeView(call: Call, view: RoomView): void {
  if (call.isOver) return;
  const before = stateOf(call);
  show(call, {
    contact: companyOf(before.contact, view.others),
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
  if (missingIn(before.callParticipants, view.others).length) {
    // When more people join, they say so themselves.
    const isPair = !call.contact.isGroup && view.others.length === 1;
    if (isPair) showNotice(call, 'You are both connected now.');
    announceReadiness(call);
  }
  for (const person of missingIn(view.others, before.callParticipants)) {
    call.readiness.delete(person.visit);
    forgetInvitee(call, person.identity);
    // While this phone reconnects, it can't tell who else is there.
    const hasLeft = view.connection === 'connected' && !call.goodbyes.has(person.visit);
    if (!hasLeft) continue;
    explainDeparture(call, person);
    if (person.camera && !view.others.length) show(call, { videoRecovering: true });
  }
  markConnected(call);
  if (view.connection === 'lost') returnToRoom(call);
}

/** From an interruption until all cameras that are on can be seen. */
function isRecovering({ videoRecovering }: CallEngineState, view: RoomView): boolean {
  if (view.connection !== 'connected') return true;
  return videoRecovering && (view.isVideoAwaited || !view.others.length);
}

/** After the other of two people has left those who were added, the call is with these. */
function companyOf(contact: CallPerson | null, others: RoomPerson[]): CallPerson | null {
  const [first] = others;
  const isHere = others.some(({ identity }) => identity === contact?.ovUserId);
  if (!first || isHere || contact?.isGroup) return contact;
  return { ovUserId: first.identity, name: first.name };
}

const missingIn = (some: RoomPerson[], others: RoomPerson[]): RoomPerson[] =>
  others.filter(({ visit }) => !some.some((person) => person.visit === visit));

function noticeQuality(call: Call, before: ConnectionQuality, now: ConnectionQuality): void {
  if (before === now) return;
  if (now === 'poor') {
    showNotice(call, 'Your internet connection is weak. Call quality may be affected.');
  } else if (now === 'lost') {
    showNotice(call, 'Your internet connection has been lost. Trying to reconnect…');
  } else if (now === 'good' && isWeak(before)) {
    showNotice(call, 'Your internet connection has improved.');
  }
}
