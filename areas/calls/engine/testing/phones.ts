/*
 * Opens phones for tests that run the real call engine on a test clock, an in-memory room and a
 * shared exchange. Tests act through `call`, `answer`, `end` and `restart`, and then look at the
 * state, the alerts and the lists that the fake device fills. Time stands still until the test
 * lets the clock pass, so timers of the engine don't run by themselves.
 */
import type { CallRecord } from '@/contract/calls';
import { loseConnection, openMediaRoom } from '@/platform/calls/mediaRoom.memory';
import { answerIncomingCall } from '../answerCall';
import { createCallEngine } from '../callEngine';
import type { KeptEnd } from '../callEngine.types';
import { endCall } from '../endCall';
import type { DeviceHealth } from '../health/health.types';
import { startCall } from '../startCall';
import { createExchange, type Line } from './exchange';
import { createTestClock } from './testClock';

const wellPhone: DeviceHealth = {
  networkType: 'WIFI',
  batteryPercent: 80,
  charging: false,
  powerSaveMode: false,
  thermalStatus: 'none',
  bluetoothAvailable: true,
  microphonePermission: true,
  cameraPermission: true,
  appState: 'active',
};

/** Phones with the real engine. The people in `members` have a group. */
export function openPhones(members?: string[]) {
  const clock = createTestClock();
  const exchange = createExchange(clock, members);
  /** After a restart, a phone has the ends that it has kept before. */
  const openPhone = (ovUserId: string, kept = new Map<string, KeptEnd[]>()) => {
    // The server functions hold this same object, so setting `line.carries` in a test takes effect
    // from the next request or change.
    const line: Line = { carries: 'everything' };
    const alerts: string[] = [];
    const recent: CallRecord[] = [];
    const ringing: CallRecord[] = [];
    const sounds = { ringback: false };
    const health: Partial<DeviceHealth> = {};
    const engine = createCallEngine({
      clock,
      openRoom: (listener) => openMediaRoom('', listener),
      server: exchange.serverOf(ovUserId, line),
      device: {
        startRingback: () => void (sounds.ringback = true),
        stopRingback: () => void (sounds.ringback = false),
        openAudio: async (route) => route,
        closeAudio: async () => {},
        // `engine` is used before its declaration is complete, which works only because this runs
        // later, when the engine asks for the routes.
        findAudioRoutes: async () => engine.store.getState().audioRoutes,
        // Read anew each time: what a test puts into `health` overrides the values of a well
        // phone.
        readHealth: async () => ({ ...wellPhone, ...health }),
        takeMobileCall: async () => false,
        vibrate: () => {},
        playKeyTone: () => {},
        requestPermissions: async () => true,
        prepareAnswer: async () => true,
        dismissCall: async () => {},
        alert: (_title, message) => alerts.push(message),
      },
      keptEnds: {
        // An empty list removes the call, so after a restart `all` gives only calls that still
        // have ends to settle.
        set: async (callId, ends) =>
          void (ends.length ? kept.set(callId, ends) : kept.delete(callId)),
        all: async () => [...kept].map(([callId, ends]) => ({ callId, ends })),
      },
      nameOf: (_userId, name) => name,
      me: () => ({ ovUserId, name: ovUserId }),
      ring: (call) => ringing.push(call),
      remember: (call) => recent.push(call),
    });
    return {
      engine,
      line,
      /** Kills the app. Returns the phone as it is when somebody opens that again. */
      restart() {
        // The line is cut first, so that nothing the stopping call does can reach the server. Then
        // its timers and other ends are stopped, and the room loses the person without a goodbye.
        line.carries = 'nothing';
        for (const end of engine.call?.ends ?? []) end();
        loseConnection(engine.call?.id ?? '', ovUserId);
        // Only the kept ends survive. The new phone has a new line, so for the exchange it isn't
        // the phone that answered an earlier call.
        return openPhone(ovUserId, kept);
      },
      sounds,
      /** How the phone is from now on. */
      health,
      alerts,
      recent,
      ringing,
      call: (whom: string, isVideo = false) =>
        startCall(engine, { contact: { ovUserId: whom, name: whom }, isVideo }),
      // Fails if no live, unanswered call is ringing for this person, for example after 45
      // seconds.
      answer: () =>
        answerIncomingCall(engine, { incoming: exchange.ringingFor(ovUserId), withCamera: true }),
      end: () => endCall(engine),
      state: () => engine.store.getState().callState,
      /** What the phone says about the last call. */
      words: () => engine.store.getState().declineReason,
    };
  };
  return { clock, exchange, ann: openPhone('ann'), bob: openPhone('bob'), openPhone };
}

export type Phones = ReturnType<typeof openPhones>;
