import type { Fields } from '@/base/fields';
import { callDiagEvent } from '../diagnostics/callDiagnostics';
import type { Call, CallEngine, CallEngineState, End } from './callEngine.types';

/** The engine's state without a call. */
export const idleState: Omit<CallEngineState, 'switchingIncomingCall'> = {
  callState: 'idle',
  callId: '',
  callRole: null,
  contact: null,
  isVideoCall: false,
  isMuted: false,
  isCamOff: false,
  audioRoute: 'earpiece',
  audioRoutes: { earpiece: true, speaker: true, bluetooth: false, bluetoothName: 'Bluetooth' },
  connectedAt: null,
  endedAt: null,
  declineReason: '',
  networkStatus: 'stable',
  callQuality: 'good',
  remoteCallHealth: null,
  videoRecovering: false,
  localVideoTrack: null,
  cameraFacing: 'front',
  isScreenSharing: false,
  callParticipants: [],
  callInvitees: [],
  isVideoOffered: false,
  isMinimised: false,
  liveCaptionsEnabled: false,
  liveCaptionText: '',
  participantNotice: null,
  answeringCall: false,
};

/** The call that hasn't ended, if there is one. */
export const currentCall = ({ call }: CallEngine): Call | null =>
  call && !call.isOver ? call : null;

/** Whether this person has started the group call. It ends for all when the host leaves. */
export const isHost = ({ role, contact }: Call): boolean =>
  role === 'caller' && contact.isGroup === true;

export const roomNameOf = ({ id, record }: Call): string => record?.roomName ?? id;

/** Only for a call that isn't over: afterwards, the state may belong to another call. */
export const stateOf = ({ engine }: Call): CallEngineState => engine.store.getState();

/** Does nothing if another call has started since. */
export function show(call: Call, change: Partial<CallEngineState>): void {
  const { engine } = call;
  if (engine.call !== call) return;
  const { callState } = engine.store.getState();
  engine.store.setState(change);
  if (change.callState && change.callState !== callState) {
    const transition = { previousState: callState, newState: change.callState };
    log(call, 'call_state_transition', { ...transition, reason: change.declineReason });
  }
}

/** Adds a step to the call's diagnostics. */
export function log(call: Call, type: string, details: Fields = {}): void {
  callDiagEvent(type, { callId: call.id, deviceRole: call.role, ...details });
}

/** Runs `end` when the call ends. Returns a function that runs it earlier. */
export function endWith(call: Call, end: End): End {
  const endOnce = () => {
    if (call.ends.delete(endOnce)) end();
  };
  call.ends.add(endOnce);
  if (call.isOver) endOnce();
  return endOnce;
}

/** Runs the task after this time, unless the call has ended by then. */
export const later = (call: Call, milliseconds: number, task: () => void): End =>
  endWith(call, call.engine.clock.after(milliseconds, task));

export const repeatedly = (call: Call, milliseconds: number, task: () => void): End =>
  endWith(call, call.engine.clock.every(milliseconds, task));

export const pause = ({ clock }: CallEngine, milliseconds: number): Promise<void> =>
  new Promise((resolve) => void clock.after(milliseconds, resolve));

const noticeTime = 4500;

export function showNotice(call: Call, text: string): void {
  const notice = { text };
  show(call, { participantNotice: notice });
  later(call, noticeTime, () => {
    // A newer notice has its own timer.
    if (stateOf(call).participantNotice === notice) show(call, { participantNotice: null });
  });
}
