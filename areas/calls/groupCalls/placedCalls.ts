/*
 * Places calls into the room of a running call and follows them until they end. placeCall stores a
 * call, keeps its record in call.placed and lists the invitee. From then on a poll fetches the
 * records again, and takePlaced compares each with the one kept in call.placed to notice a new
 * ending. When the host's placed calls are all over and nobody is left, endIfDeserted closes the
 * call.
 */
import { singleFlight } from '@/base/async';
import { type CallRecord, isFinalCallStatus, isUnanswered } from '@/contract/calls';
import { isHost, repeatedly, roomNameOf, showNotice, stateOf } from '../engine/call';
import type { Call, CallParticipant } from '../engine/callEngine.types';
import { closeCall } from '../engine/closeCall';
import { sendCallControl } from '../engine/controlMessages';
import { forgetInvitee, listInvitee, participantsOf } from '../engine/participants/participants';
import { storeCall } from '../engine/storeCall';
import { endingTexts, outcomeOf, refusals } from '../records/callOutcome';
import type { NewCall } from '../records/callRecord';
import { missedCall } from '../records/callsRepository';

type PlacedCall = Pick<NewCall, 'callId' | 'callee' | 'metadata'>;

/** Calls somebody into this call's room. */
export async function placeCall(
  call: Call,
  placed: PlacedCall,
  invitee: Pick<CallParticipant, 'status' | 'isNumberHidden'>,
): Promise<void> {
  const { server } = call.engine;
  const { isVideoCall } = stateOf(call);
  const record = await storeCall(call, {
    ...placed,
    roomName: roomNameOf(call),
    caller: call.me,
    isVideo: isVideoCall,
  });
  if (call.isOver) return;
  call.placed.set(record.callId, record);
  const { ovUserId, name = ovUserId, phone = '' } = placed.callee;
  listInvitee(call, { ...invitee, ovUserId, name, phone });
  void server.announceCall(record);
}

const pollInterval = 1000;
/** After the server's time, so that a last-moment answer still counts. */
const graceTime = 250;

/** Notices when the people whom this phone has called decline, don't answer or leave. */
export function followPlacedCalls(call: Call): void {
  const { server } = call.engine;
  const poll = singleFlight(async () => {
    const records = await server.getPlacedCalls(call.me.ovUserId, roomNameOf(call));
    await Promise.all(records.map((record) => takePlaced(call, record)));
    // Comes after all records are taken, because it judges by call.placed, which takePlaced
    // updates. A phone that isn't the host must not close the call just because its own invitees
    // are gone.
    if (isHost(call)) endIfDeserted(call);
  });
  repeatedly(call, pollInterval, () => {
    poll().catch((error) => console.warn('[LiveKitCall] the members cannot be followed:', error));
  });
}

async function takePlaced(call: Call, record: CallRecord): Promise<void> {
  const { engine } = call;
  // A call that expires at 45,000 counts as missed from 45,251 on.
  const isMissed =
    isUnanswered(record) && Number(record.expiresAt) + graceTime < engine.clock.now();
  // If the request fails, null leaves the kept record as it is, so the next poll tries again.
  const latest = isMissed
    ? await engine.server.terminateCall(record.callId, missedCall).catch(() => null)
    : record;
  if (call.isOver || !latest) return;
  // Read before it is overwritten. A call that was already final here is skipped below, so its
  // ending is handled once.
  const before = call.placed.get(latest.callId);
  call.placed.set(latest.callId, latest);
  // Whoever has declined before may have been called again.
  if (!isFinalCallStatus(latest.status) || (before && isFinalCallStatus(before.status))) return;
  engine.remember(latest);
  if (isMissed) void engine.server.announceEnd(latest);
  const inviteeUid = latest.calleeOvUserId;
  // Looked up before forgetInvitee removes the entry, as the notice needs the name.
  const invitee = stateOf(call).callInvitees.find(({ ovUserId }) => ovUserId === inviteeUid);
  forgetInvitee(call, inviteeUid);
  // Members of a group are called all at once: only the last refusal would show.
  if (!latest.invitedBy || !before || !isUnanswered(before)) return;
  const inviteeName = invitee?.name || latest.toName;
  const outcome = outcomeOf(latest);
  const refusal = refusals.get(outcome);
  if (refusal) showNotice(call, `${inviteeName || 'The invited person'} ${refusal}`);
  void sendCallControl(call, 'invitation_ended', { inviteeUid, inviteeName, outcome });
}

/** Ends a group call that nobody has answered, or that all others have left. */
function endIfDeserted(call: Call): void {
  const ends = [...call.placed.values()];
  const isDeserted = ends.every(({ status }) => isFinalCallStatus(status));
  if (call.isOver || !isDeserted || participantsOf(stateOf(call)).length) return;
  // The set merges equal outcomes. If everybody declined, one outcome remains and its own text is
  // shown; one declined and one missed call leave two, which gives "No answer".
  const [outcome, ...others] = new Set(ends.map(outcomeOf));
  const refusal = others.length ? 'No answer' : outcome && endingTexts[outcome];
  // Once the call has been connected, a refusal would be misleading, so no reason is shown.
  const reason = stateOf(call).connectedAt ? '' : refusal;
  void closeCall(call, { shown: { as: 'ended', reason, for: 3000 } });
}
