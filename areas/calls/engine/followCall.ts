import { singleFlight } from '@/base/async';
import { failureOf } from '@/base/failure';
import { CALL_STATES, type CallRecord, isFinalCallStatus } from '@/contract/calls';
import {
  endingTexts,
  outcomeOf,
  REPLACED_CALL_MESSAGE,
  REPLACED_CALL_REASON,
} from '../records/callOutcome';
import { missedCall } from '../records/callsRepository';
import { endWith, later, repeatedly, show, stateOf } from './call';
import { prepareForLoss } from './callEnds';
import type { Call } from './callEngine.types';
import { connectMedia, showConnecting } from './callRoom';
import { closeCall } from './closeCall';
import { markConnected } from './markConnected';
import { leaveWhenAlone } from './participants/leaveWhenAlone';
import { takeView } from './takeView';

const pollInterval = 1000;

/** Follows the call's record, which decides about the call's state. */
export function followCall(call: Call): void {
  prepareForLoss(call);
  const { server } = call.engine;
  endWith(
    call,
    server.watchCall(call.id, (record) => takeRecord(call, record)),
  );
  // The change feed may miss changes on a bad connection.
  const poll = singleFlight(async () => {
    const record = await server.getCall(call.id);
    if (record) takeRecord(call, record);
  });
  repeatedly(call, pollInterval, () => {
    poll().catch((error) => console.warn('[LiveKitCall] the record could not be read:', error));
  });
}

const rankOf = ({ status }: CallRecord) => CALL_STATES.indexOf(status);

const isOutdated = (record: CallRecord, latest: CallRecord): boolean =>
  isFinalCallStatus(latest.status) || rankOf(record) < rankOf(latest);

/** Records can arrive late, twice and out of order, so earlier states are ignored. */
function takeRecord(call: Call, record: CallRecord): void {
  if (call.isOver || (call.record && isOutdated(record, call.record))) return;
  call.record = record;
  if (isFinalCallStatus(record.status)) {
    if (!hasOthers(call)) return endWithRecord(call, record);
    takeView(call, call.room.view());
    return leaveWhenAlone(call);
  }
  if (call.role === 'caller') followAnswer(call, record);
  markConnected(call);
}

/** After one of two people has hung up, the other can stay with those whom they have added. */
const hasOthers = (call: Call): boolean =>
  !call.contact.isGroup &&
  stateOf(call).callParticipants.some(({ identity }) => identity !== call.contact.ovUserId);

function followAnswer(call: Call, { status }: CallRecord): void {
  const { callState } = stateOf(call);
  if (callState !== 'calling' && callState !== 'ringing') return;
  if (status === 'ringing') show(call, { callState: 'ringing' });
  if (status !== 'connecting' && status !== 'connected') return;
  call.engine.device.stopRingback();
  showConnecting(call);
  connectMedia(call).catch((error) => failCall(call, error));
}

/** The other person or the server has ended the call. */
function endWithRecord(call: Call, record: CallRecord): void {
  const { connectedAt } = stateOf(call);
  call.engine.remember({ ...record, connectedAt });
  const outcome = outcomeOf(record);
  const isReplaced =
    record.terminationReason === REPLACED_CALL_REASON && record.terminatedBy !== call.role;
  const reason = isReplaced ? REPLACED_CALL_MESSAGE : (endingTexts[outcome] ?? '');
  const isRefusal = ['missed', 'declined', 'busy'].includes(outcome);
  void closeCall(call, { shown: { as: isRefusal ? 'declined' : 'ended', reason, for: 2000 } });
  if (isReplaced) call.engine.device.alert('Call ended', REPLACED_CALL_MESSAGE);
}

/** Ends an answered call that this phone can't join. */
export function failCall(call: Call, error: unknown): void {
  if (call.isOver) return;
  console.warn('[LiveKitCall] the call cannot be connected:', error);
  void closeCall(call, {
    shown: { as: 'ended', reason: 'Call failed', for: 2000 },
    end: { status: 'ended', reason: 'failed', by: call.role },
  });
  const { message } = failureOf(error, 'Caller connection failed');
  call.engine.device.alert('Call failed', message);
}

/** After the server's time, so that a last-moment answer still counts. */
const graceTime = 250;
const noAnswerDisplayTime = 3000;

/** Ends the call if nobody answers in time. */
export function endUnanswered(call: Call, { createdAt, expiresAt }: CallRecord): void {
  // Both are the server's times, as this phone's clock may be wrong.
  const ringsFor = Number(expiresAt) - Number(createdAt);
  later(call, ringsFor + graceTime, () => {
    const { callState } = stateOf(call);
    if (callState !== 'calling' && callState !== 'ringing') return;
    void closeCall(call, {
      shown: { as: 'ended', reason: 'No answer', for: noAnswerDisplayTime },
      end: missedCall,
    });
  });
}
