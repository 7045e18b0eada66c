/*
 * Ties what the phone does during a call to the state of the call engine. Each job is a work item:
 * its inputs tell from the state whether it applies and on what it depends, and its start does the
 * work and may return the function that undoes it. runCallJobs hands the changes of the engine's
 * store to all jobs through one runner. lastAsLongAsCall watches the same store separately, and
 * gives a promise for the end of the call.
 */
import type { PresenceStatus } from '@/areas/account/profiles/presenceRecords';
import { runWork, type WorkItem } from '@/areas/account/work/workItem';
import { repeatable } from '@/base/async';
import { writePresence } from '@/contract/presence';
import { onAppPhaseChange, onReturnToForeground } from '@/platform/app/appState';
import { keepAwake } from '@/platform/app/keepAwake';
import { callService } from '@/platform/calls/callService';
import { pictureInPicture } from '@/platform/calls/pictureInPicture';
import { runProcedure } from '@/server/runProcedure';
import { useAppStore } from '@/store/appStore';
import type { CallEngine, CallEngineState, CallState, End } from '../engine/callEngine.types';
import { keepCallAudioAlive } from '../engine/keepAudioAlive';
import { restoreCall, windowCall } from '../layers/callWindow';
import { followLock } from '../layers/followLock';
import { followWindow } from '../layers/followWindow';

/** Something that the phone does during a call. */
type CallJob = WorkItem<CallEngineState>;

/**
 * A call counts as answered before its sound is there, from "connecting" on.
 */
const isAnswered = ({ callState }: CallEngineState) =>
  callState === 'connecting' || callState === 'connected';

/**
 * Leaves out "idle" and every other state in which nobody is calling, ringing or talking.
 */
const isGoingOn = (state: CallEngineState) =>
  state.callState === 'calling' || state.callState === 'ringing' || isAnswered(state);

/** Calls work without the native service, so its failures don't matter. */
const ignore = () => {};

/** Without it, Android may end the call in the background. */
const warnOf = (step: string) => (error: unknown) =>
  console.warn(`[LiveKitCall] native call service ${step} failed:`, error);

/** The host of a group call already speaks into its room while the members' phones ring. */
const isHosting = ({ callState, callRole, contact }: CallEngineState) =>
  callState === 'ringing' && callRole === 'caller' && contact?.isGroup === true;

/** Silences chats, and makes other incoming calls wait. */
const busyMark: CallJob = {
  // An empty array is truthy, so "&& []" means that the job applies and depends on nothing more.
  // False means that it doesn't apply.
  inputs: (state) => (isAnswered(state) || isHosting(state)) && [],
  start() {
    useAppStore.getState().setCallBusy(true);
    return () => useAppStore.getState().setCallBusy(false);
  },
};

/**
 * Applies in every state and needs no undoing: without participants, it writes an empty list over
 * the former one.
 */
const company: CallJob = {
  inputs: ({ callParticipants }) => callParticipants.map(({ identity }) => identity),
  start({ callParticipants }) {
    useAppStore.getState().setCallCompany(callParticipants.map(({ identity }) => identity));
  },
};

const awakeTag = 'orvanta-active-call';

/**
 * Holds the screen from the first dialling or ringing, not only once somebody answers.
 */
const screenLight: CallJob = {
  inputs: (state) => isGoingOn(state) && [],
  start() {
    keepAwake.hold(awakeTag).catch(ignore);
    return () => void keepAwake.release(awakeTag).catch(ignore);
  },
};

const lockScreen: CallJob = {
  // The id is an input, so that the native side is told anew if another call takes over.
  inputs: (state) => isAnswered(state) && [state.callId],
  start({ callId }) {
    callService?.setActiveCallPresentation?.(true, callId).catch(ignore);
    return () => void callService?.setActiveCallPresentation?.(false, '').catch(ignore);
  },
};

const lockState: CallJob = {
  inputs: (state) => state.callState !== 'idle' && [],
  start: followLock,
};

const smallWindow: CallJob = {
  // Only a change of the video or of the camera switch counts here, not every change of the call.
  // Without a call for the window both are undefined, and setCall is told that too.
  inputs(state) {
    const call = windowCall(state);
    return [call?.video, call?.isCameraOn];
  },
  start: (state) => pictureInPicture.setCall(windowCall(state)),
};

/** From the first moment: Android opens no microphone for a service that starts in the background. */
const lifeInBackground: CallJob = {
  inputs: (state) => isGoingOn(state) && [],
  // The start does nothing but return the stop, as the notice starts the service. They are
  // separate jobs because the notice runs again when its title or the call's state changes. If it
  // stopped the service each time, the app would lose its hold in the middle of a call, for
  // example between "calling" and "connecting".
  start: () => () => void callService?.stop?.().catch(warnOf('stop')),
};

const notice: CallJob = {
  // Shown again when the call connects: by then the person has allowed the microphone.
  inputs: (state) => isGoingOn(state) && [noticeTitle(state), state.callState],
  start(state) {
    const show = () =>
      void callService?.start?.(noticeTitle(state), 'Call in progress').catch(warnOf('start'));
    show();
    // Undoing the notice only ends this listening. The service itself goes on until
    // lifeInBackground stops it.
    return onReturnToForeground(show);
  },
};

/**
 * A host's video call to the group "Family" gives "Group video ringing · Family" while the phones
 * ring, and the usual title for an active video call once it connects.
 */
function noticeTitle(state: CallEngineState): string {
  const kind = state.isVideoCall ? 'Video' : 'Audio';
  return isHosting(state)
    ? `Group ${kind.toLowerCase()} ringing · ${state.contact?.name}`
    : `Orvanta ${kind} Call Active`;
}

const protection: CallJob = {
  inputs: (state) => isGoingOn(state) && [],
  start() {
    // The settings go first, so that the protection doesn't become active with those of an earlier
    // call.
    const protect = async (blocksMobileCalls: boolean, silencesOthers: boolean) => {
      await callService?.configureCallProtection?.(blocksMobileCalls, silencesOthers);
      await callService?.setCallProtectionActive?.(true);
    };
    const switches = () => {
      const state = useAppStore.getState();
      return [
        state.blockCellularDuringOrvantaCall,
        state.silenceOtherCallingAppsDuringOrvantaCall,
      ] as const;
    };
    // The switches as last sent. The store reports other changes too, and only a difference from
    // these is worth another request to the phone.
    let [blocks, silences] = switches();
    protect(blocks, silences).catch(ignore);
    const stopFollowing = useAppStore.subscribe(() => {
      const [nowBlocks, nowSilences] = switches();
      if (nowBlocks === blocks && nowSilences === silences) return;
      [blocks, silences] = [nowBlocks, nowSilences];
      protect(blocks, silences).catch(ignore);
    });
    // Stops following first, so that a switch changed later doesn't turn the protection on again
    // after the call.
    return () => {
      stopFollowing();
      callService?.setCallProtectionActive?.(false).catch(ignore);
    };
  },
};

const presences: Partial<Record<CallState, PresenceStatus>> = {
  calling: 'calling',
  ringing: 'calling',
  connecting: 'connecting',
};

/**
 * Null means that the call has nothing to report. A ringing phone is shown as "calling" on both
 * sides, and only a connected call tells video from audio.
 */
function presenceOf({ callState, isVideoCall }: CallEngineState): PresenceStatus | null {
  if (callState === 'connected') return isVideoCall ? 'in_video_call' : 'in_audio_call';
  return presences[callState] ?? null;
}

/** Others see a phone as offline if it doesn't report for longer. */
const presenceInterval = 20_000;

/**
 * A function, so that each run of the jobs has its own memory of the last status and of whether
 * there was a call.
 */
function presence(): CallJob {
  let latest: Parameters<typeof runProcedure<typeof writePresence.parameters, void>>[1];
  let hasCall = false;
  const writeLatest = repeatable(() =>
    runProcedure(writePresence, latest).catch((error) =>
      console.warn('[Presence] update failed:', error),
    ),
  );
  // Replaces the arguments before asking for a write. They are read when a write begins, so one
  // that had to wait sends the newest status.
  const write = (p_status: PresenceStatus, p_call_id = '', p_call_type = '') => {
    const p_user_id = useAppStore.getState().user?.ovUserId ?? null;
    latest = { p_user_id, p_status, p_call_id, p_call_type };
    void writeLatest();
  };
  return {
    inputs: (state) => [presenceOf(state)],
    start(state) {
      const status = presenceOf(state);
      // Kept from the previous run, as "online" is due only after a call. From "connected" to
      // "idle" it is written once, while an app that starts without a call writes nothing.
      const hadCall = hasCall;
      hasCall = status !== null;
      if (!status) {
        if (hadCall) write('online');
        return undefined;
      }
      const tell = () => write(status, state.callId, state.isVideoCall ? 'video' : 'audio');
      tell();
      // Repeats the same status every 20 seconds until the presence changes or the jobs stop.
      const timer = setInterval(tell, presenceInterval);
      return () => clearInterval(timer);
    },
  };
}

/** Runs the jobs that fit the engine's state. Returns the function that stops them. */
export function runCallJobs(engine: CallEngine): End {
  const { store } = engine;
  const jobs: CallJob[] = [
    busyMark,
    company,
    screenLight,
    lockScreen,
    lockState,
    smallWindow,
    lifeInBackground,
    notice,
    protection,
    presence(),
  ];
  const work = runWork(jobs);
  const ends = [
    store.subscribe(() => work.update(store.getState())),
    followWindow(() => restoreCall(engine)),
    onAppPhaseChange(() => void keepCallAudioAlive(engine)),
  ];
  // The listeners end first, so that no change of state reaches the work after its stop.
  return () => {
    for (const end of ends) end();
    work.stop();
  };
}

/** Ends with the call. Until then, Android keeps the app's timers running in the background. */
export const lastAsLongAsCall = ({ store }: CallEngine): Promise<void> =>
  new Promise((resolve) => {
    const check = () => {
      if (store.getState().callState !== 'idle') return;
      stopListening();
      resolve();
    };
    // Listening comes before the first check, which needs stopListening if the call is already
    // over.
    const stopListening = store.subscribe(check);
    check();
  });
