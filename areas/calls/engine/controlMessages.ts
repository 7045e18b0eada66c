import type { Call } from './callEngine.types';

/** Under this name the phones in a room talk to each other. */
export const CONTROL_TOPIC = 'orvanta-call-control';

export const controlMessage = (call: Call, type: string, fields: object = {}): string =>
  JSON.stringify({ type, ...fields, callId: call.id, at: call.engine.clock.now() });

/** Never fails: nothing depends on a single message. */
export async function sendCallControl(call: Call, type: string, fields?: object): Promise<void> {
  try {
    await call.room.send(CONTROL_TOPIC, controlMessage(call, type, fields));
  } catch (error) {
    console.warn('[LiveKitCall] call-control send failed:', error);
  }
}
