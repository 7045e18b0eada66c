/*
 * Sets up a new call: its record-keeping, its media room and the state that the screens start
 * from. The room's events lead back to this same call object. The new call takes the engine's
 * place for the current one at once, so an earlier call has to be dealt with before or clean up
 * without touching the store.
 */
import { idleState } from './call';
import type { Call, CallEngine } from './callEngine.types';
import { takeCaption } from './captions';
import { receiveControl } from './receiveControl';
import { takeView } from './takeView';

type NewCall = Pick<Call, 'id' | 'me' | 'role' | 'contact' | 'wantsCamera'> & {
  isVideo: boolean;
};

/** Creates the engine's current call. */
export function beginCall(engine: CallEngine, { isVideo, ...given }: NewCall): Call {
  const call: Call = {
    ...given,
    engine,
    record: null,
    placed: new Map(),
    room: engine.openRoom({
      // These listeners use `call`, which has no value until `openRoom` has returned, so they must
      // not run during it.
      onChange: (view) => takeView(call, view),
      onMessage: (topic, text, sender) => receiveControl(call, topic, text, sender),
      onCaption: (text) => takeCaption(call, text),
    }),
    joining: null,
    isReady: false,
    isReturning: false,
    readiness: new Map(),
    goodbyes: new Set(),
    ownHealth: null,
    peers: new Map(),
    isOver: false,
    ends: new Set(),
  };
  engine.call = call;
  engine.store.setState({
    ...idleState,
    callState: call.role === 'caller' ? 'calling' : 'connecting',
    callId: call.id,
    callRole: call.role,
    contact: call.contact,
    isVideoCall: isVideo,
    answeringCall: call.role === 'receiver',
    isCamOff: isVideo && !call.wantsCamera,
    audioRoute: isVideo ? 'speaker' : 'earpiece',
  });
  return call;
}
