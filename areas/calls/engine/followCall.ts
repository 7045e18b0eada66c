import { singleFlight } from '@/base/async';
import { CALL_STATES, type CallRecord, isFinalCallStatus } from '@/contract/calls';
import {
  endingTexts,
  outcomeOf,
  REPLACED_CALL_MESSAGE,
  REPLACED_CALL_REASON,
} from '../records/callOutcome';
import { missedCall } from '../records/callsRepository';
import { endWith, later, repeatedly, show, stateOf } from './call';
import type { Call } from './callEngine.types';
import { connectMedia, showConnecting } from './callRoom';
import { closeCall } from './closeCall';
import { remember, settleEnd } from './endCall';
import { markConnected } from './markConnected';

const lookEvery = 1000;

/** Follows what the server knows of the call: it has the last word on how that one stands. */
export function followCall(call: Call): void {
  const { server } = call.engine;
  endWith(
    call,
    server.watchCall(call.id, (record) => takeRecord(call, record)),
  );
  // Changes that nobody hears of, on a bad connection, are found by looking.
  const look = singleFlight(async () => {
    const record = await server.getCall(call.id);
    if (record) takeRecord(call, record);
  });
  repeatedly(call, lookEvery, () => {
    look().catch((error) => console.warn('[LiveKitCall] the call could not be looked at:', error));
  });
}

const rankOf = ({ status }: CallRecord) => CALL_STATES.indexOf(status);

/** Records come late, twice and out of order: only one that leads on counts. */
function takeRecord(call: Call, record: CallRecord): void {
  if (call.isOver || (call.record && rankOf(record) < rankOf(call.record))) return;
  call.record = record;
  if (isFinalCallStatus(record.status)) return endWithRecord(call, record);
  if (call.role === 'caller') followAnswer(call, record);
  markConnected(call);
}

function followAnswer(call: Call, { status }: CallRecord): void {
  const { callState } = stateOf(call);
  if (callState !== 'calling' && callState !== 'ringing') return;
  if (status === 'ringing') show(call, { callState: 'ringing' });
  if (status !== 'connecting' && status !== 'connected') return;
  call.engine.device.stopRingback();
  showConnecting(call);
  connectMedia(call).catch((error) => failCall(call, error));
}

/** The other side has ended the call, or the server has. */
function endWithRecord(call: Call, record: CallRecord): void {
  const { connectedAt } = stateOf(call);
  call.engine.remember({ ...record, connectedAt });
  const outcome = outcomeOf(record);
  const isReplaced =
    record.terminationReason === REPLACED_CALL_REASON && record.terminatedBy !== call.role;
  const reason = isReplaced ? REPLACED_CALL_MESSAGE : (endingTexts[outcome] ?? '');
  const isRefusal = ['missed', 'declined', 'busy'].includes(outcome);
  closeCall(call, { shown: { as: isRefusal ? 'declined' : 'ended', reason, for: 2000 } });
  if (isReplaced) call.engine.device.alert('Call ended', REPLACED_CALL_MESSAGE);
}

/** This phone can't take part in a call that both people have agreed to. */
export function failCall(call: Call, error: unknown): void {
  if (call.isOver) return;
  console.warn('[LiveKitCall] the call cannot be connected:', error);
  const end = { status: 'ended', reason: 'failed', by: call.role } as const;
  remember(call, end);
  closeCall(call, { shown: { as: 'ended', reason: 'Call failed', for: 2000 } });
  void settleEnd(call, end);
  const message = error instanceof Error ? error.message : '';
  call.engine.device.alert('Call failed', message || 'Caller connection failed');
}

/** A little after the time of the server, so that an answer in the last moment still counts. */
const graceTime = 250;
const unansweredShownFor = 3000;

/** The caller gives up when nobody has answered in time. */
export function endUnanswered(call: Call, { createdAt, expiresAt }: CallRecord): void {
  // Both are times of the server: this phone's clock may be wrong.
  const ringsFor = Number(expiresAt) - Number(createdAt);
  later(call, ringsFor + graceTime, () => {
    const { callState } = stateOf(call);
    if (callState !== 'calling' && callState !== 'ringing') return;
    remember(call, missedCall);
    closeCall(call, { shown: { as: 'ended', reason: 'No answer', for: unansweredShownFor } });
    void settleEnd(call, missedCall);
  });
}
