import type { Call, CallEngine, CallEngineState, End } from './callEngine.types';

/** What shows while there is no call. */
export const idleState: Omit<CallEngineState, 'switchingIncomingCall'> = {
  callState: 'idle',
  callId: '',
  callRole: null,
  contact: null,
  isVideoCall: false,
  isMuted: false,
  isCamOff: false,
  audioRoute: 'earpiece',
  connectedAt: null,
  endedAt: null,
  declineReason: '',
  networkStatus: 'stable',
  callQuality: 'good',
  localVideoTrack: null,
  callParticipants: [],
  participantNotice: null,
};

/** The call that goes on now. */
export const currentCall = ({ call }: CallEngine): Call | null =>
  call && !call.isOver ? call : null;

/** What shows of a call that is not over: no other one can have begun. */
export const stateOf = ({ engine }: Call): CallEngineState => engine.store.getState();

/** Changes what shows, unless another call has taken the place of this one. */
export function show(call: Call, change: Partial<CallEngineState>): void {
  if (call.engine.call === call) call.engine.store.setState(change);
}

/** Has something end with the call, at the latest. Returns the function that ends it before. */
export function endWith(call: Call, end: End): End {
  const endOnce = () => {
    if (call.ends.delete(endOnce)) end();
  };
  call.ends.add(endOnce);
  if (call.isOver) endOnce();
  return endOnce;
}

/** Does something later, if the call goes on for that long. */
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
    // A newer one stays for its own time.
    if (stateOf(call).participantNotice === notice) show(call, { participantNotice: null });
  });
}
