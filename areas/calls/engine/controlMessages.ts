import type { Call } from './callEngine.types';

/** The topic of messages between the phones in a room. */
export const CONTROL_TOPIC = 'orvanta-call-control';

export const controlMessage = (call: Call, type: string, fields: object = {}): string =>
  JSON.stringify({ type, ...fields, callId: call.id, at: call.engine.clock.now() });

/** Failures are only logged, as no single message is essential. */
export async function sendCallControl(call: Call, type: string, fields?: object): Promise<void> {
  try {
    await call.room.send(CONTROL_TOPIC, controlMessage(call, type, fields));
  } catch (error) {
    console.warn('[LiveKitCall] call-control send failed:', error);
  }
}
