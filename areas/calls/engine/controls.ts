/*
 * Changes the microphone, camera, sound route, video and screen sharing of the running call, and
 * sends key tones. Each operation looks up the call first and does nothing without one. Most then
 * ask the room or the phone, and write the new state only once that has succeeded, so a failed
 * attempt leaves the buttons as they were. Because a call can end during an await, several steps
 * check `isOver` before they touch a device again.
 */
import { currentCall, log, show, showNotice, stateOf } from './call';
import type { AudioRoute, AudioRoutes, Call, CallEngine } from './callEngine.types';
import { sendCallControl } from './controlMessages';
import { participantLimit, participantsOf } from './participants/participants';

// The buttons of a call. They never throw: the buttons show whether it has worked.

const messageOf = (error: unknown, otherwise: string): string =>
  (error instanceof Error && error.message) || otherwise;

/**
 * Stricter than `currentCall`: video upgrades, screen sharing and key tones need the connected
 * state, while muting, the camera and the sound route also work before it.
 */
function connectedCall(engine: CallEngine): Call | null {
  const call = currentCall(engine);
  return call && stateOf(call).callState === 'connected' ? call : null;
}

export async function toggleMute(engine: CallEngine): Promise<void> {
  const call = currentCall(engine);
  if (!call) return;
  const isMuted = !stateOf(call).isMuted;
  try {
    // The argument is whether the microphone is on: from isMuted false, the new value is true and
    // the room gets false.
    await call.room.setMicrophone(!isMuted);
    show(call, { isMuted });
    // A lost message doesn't undo the muting, as `sendCallControl` catches its own failures.
    await sendCallControl(call, 'mute_state', { muted: isMuted });
  } catch (error) {
    console.warn('[LiveKitCall] mute toggle failed:', error);
  }
}

export async function toggleCamera(engine: CallEngine): Promise<void> {
  const call = currentCall(engine);
  if (!call) return;
  const isCamOff = !stateOf(call).isCamOff;
  try {
    await call.room.setCamera(!isCamOff);
    // Also after joining again.
    call.wantsCamera = !isCamOff;
    show(call, { isCamOff });
    log(call, 'camera_toggled', { isCamOff });
  } catch (error) {
    console.warn('[LiveKitCall] camera toggle failed:', error);
    showNotice(call, 'The camera could not be switched on.');
  }
}

/** Changes between the front and the back camera. */
export async function switchCamera(engine: CallEngine): Promise<void> {
  const call = currentCall(engine);
  if (!call || stateOf(call).isCamOff) return;
  try {
    await call.room.switchCamera();
  } catch (error) {
    console.warn('[LiveKitCall] switchCamera failed:', error);
    showNotice(call, 'Camera could not switch. Please try again.');
  }
}

/** Asks the phone where the sound can go. A headset may have come or gone. */
export async function refreshAudioRoutes(engine: CallEngine): Promise<AudioRoutes> {
  try {
    const audioRoutes = await engine.device.findAudioRoutes();
    // The state belongs to a call, so routes found after it has ended are dropped.
    if (currentCall(engine)) engine.store.setState({ audioRoutes });
  } catch (error) {
    console.warn('[LiveKitCall] audio route discovery failed:', error);
  }
  // After a failed lookup this returns the routes that were stored before.
  return engine.store.getState().audioRoutes;
}

/** The call keeps the route, also if it isn't connected yet. Returns false if it can't be used. */
export async function setAudioOutput(engine: CallEngine, wanted: AudioRoute): Promise<boolean> {
  const call = currentCall(engine);
  if (!call) return false;
  const needsHeadset = wanted === 'bluetooth';
  // Only a headset needs a fresh lookup, as it may have gone since the last one.
  if (needsHeadset && !(await refreshAudioRoutes(engine)).bluetooth) {
    if (!call.isOver) showNotice(call, 'Connect a Bluetooth headset or earpiece first.');
    return false;
  }
  // The lookup takes time. Opening the audio after `closeCall` has run could turn it on again with
  // no call left to close it.
  if (call.isOver) return false;
  const audioRoute = await engine.device.openAudio(wanted);
  show(call, { audioRoute });
  log(call, 'audio_route_selected', { wanted, audioRoute });
  // The phone may choose another route. If "bluetooth" was wanted and "earpiece" comes back, the
  // state shows the earpiece and the result is false; for the other two routes, whatever the phone
  // chose counts as success.
  if (!needsHeadset || audioRoute === wanted) return true;
  showNotice(call, 'Bluetooth call audio is unavailable.');
  return false;
}

/**
 * From a headset this goes to the speaker; only the speaker leads to the earpiece.
 */
export const toggleSpeaker = (engine: CallEngine): Promise<boolean> =>
  setAudioOutput(engine, engine.store.getState().audioRoute === 'speaker' ? 'earpiece' : 'speaker');

/** From now on it is a video call, also for someone who only watches. */
async function becomeVideoCall(call: Call, withCamera: boolean): Promise<void> {
  // The camera comes first: if it fails, the error reaches the caller and the call stays an audio
  // call.
  if (withCamera) await call.room.setCamera(true);
  call.wantsCamera = withCamera;
  show(call, { isVideoCall: true, isCamOff: !withCamera, isVideoOffered: false });
  await setAudioOutput(call.engine, 'speaker');
}

/** Turns on the camera in an audio call, and invites the others to do the same. */
export async function requestVideoUpgrade(engine: CallEngine): Promise<void> {
  const call = connectedCall(engine);
  if (!call || stateOf(call).isVideoCall) return;
  const { device } = engine;
  // The 1 is this person. Exactly the limit is still allowed, since only a larger number is
  // refused.
  const people = 1 + participantsOf(stateOf(call)).length;
  const limit = participantLimit(true);
  if (people > limit) {
    const message = `Video calls support up to ${limit} participants. This audio call currently has ${people}.`;
    return device.alert('Video limit reached', message);
  }
  try {
    if (!(await device.requestPermissions(true))) {
      const message = 'Camera permission is required to start video.';
      return device.alert('Camera permission required', message);
    }
    // The call may have ended while the permission was being asked for; the camera must not turn
    // on then.
    if (call.isOver) return;
    await becomeVideoCall(call, true);
    await sendCallControl(call, 'video_upgrade_offer');
    // Between two people, the other one's answer is enough.
    if (people > 2) showNotice(call, 'Waiting for other party…');
  } catch (error) {
    console.warn('[LiveKitCall] video upgrade failed:', error);
    device.alert('Video unavailable', messageOf(error, 'Unable to start video.'));
  }
}

/** Joins the other person's video, with or without the own camera. */
export async function respondToVideoUpgrade(
  engine: CallEngine,
  mode: 'join' | 'view',
): Promise<void> {
  const call = connectedCall(engine);
  if (!call) return;
  const withCamera = mode === 'join';
  try {
    // A refusal leaves the offer standing, so the person can still choose to watch only.
    if (withCamera && !(await engine.device.requestPermissions(true))) return;
    if (call.isOver) return;
    await becomeVideoCall(call, withCamera);
    // Sent last, so the others hear of "join" only once the camera is on.
    await sendCallControl(call, 'video_upgrade_response', { mode });
  } catch (error) {
    console.warn('[LiveKitCall] video upgrade response failed:', error);
    showNotice(call, 'The camera could not be switched on.');
  }
}

export async function toggleScreenShare(engine: CallEngine): Promise<void> {
  const call = connectedCall(engine);
  if (!call) return;
  try {
    // This only asks the room; `isScreenSharing` isn't written here.
    await call.room.setScreen(!stateOf(call).isScreenSharing);
  } catch (error) {
    console.warn('[LiveKitCall] screen share toggle failed:', error);
    const message = messageOf(error, 'Android could not start screen capture.');
    engine.device.alert('Screen share unavailable', message);
  }
}

const DTMF_TOPIC = 'orvanta-dtmf';

export async function sendDtmf(engine: CallEngine, digit: string): Promise<void> {
  const call = connectedCall(engine);
  if (!call) return;
  const message = JSON.stringify({ type: 'dtmf', digit, at: engine.clock.now() });
  try {
    // Sent directly instead of through `sendCallControl`, which would hide a failure, so that the
    // log entry is written only after a successful send.
    await call.room.send(DTMF_TOPIC, message);
    log(call, 'dtmf_sent');
  } catch (error) {
    console.warn('[LiveKitCall] DTMF send failed:', error);
  }
}
