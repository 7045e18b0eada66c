/*
 * Reads the phone's condition, warns its user and sends the others events and a health message.
 * Each reading is compared with the previous one in call.ownHealth, so a new network, heat level
 * or battery-saver mode is announced when it appears and not with every report. A lost camera or
 * headset is also dealt with here, before the others are told.
 */
import { jobRuns } from '@/base/async';
import { endWith, log, repeatedly, show, showNotice, stateOf } from '../call';
import type { Call } from '../callEngine.types';
import { sendCallControl } from '../controlMessages';
import { setAudioOutput } from '../controls';
import type { CallHealth } from './health.types';
import { hasChanged, isHot, lastNotice } from './notices';

const interval = 10_000;

/**
 * Tells the others how this phone is, until the call ends: regularly, and at once when its connection,
 * the video or the route of the sound changes.
 */
export function reportHealth(call: Call): void {
  const reports = jobRuns([call], {
    inputsOf() {
      const { callQuality, isVideoCall, audioRoute } = stateOf(call);
      return [callQuality, isVideoCall, audioRoute];
    },
    start(_call, isCurrent) {
      const report = () => {
        publishHealth(call, isCurrent).catch((error) => {
          console.warn('[LiveKitCall] health telemetry failed:', error);
        });
      };
      report();
      return repeatedly(call, interval, report);
    },
  });
  endWith(call, call.engine.store.subscribe(reports.update));
  // The subscription only covers later changes of the store, so the first run is started here.
  reports.update();
}

async function publishHealth(call: Call, isCurrent: () => boolean): Promise<void> {
  const { device } = call.engine;
  const [health, hadMobileCall] = await Promise.all([device.readHealth(), device.takeMobileCall()]);
  // Reading takes time. If the call has ended or a newer run has replaced this one meanwhile, the
  // reading is dropped before it can overwrite ownHealth or show a notice.
  if (call.isOver || !isCurrent()) return;
  log(call, 'call_device_health', { ...health });
  const before = call.ownHealth;
  // An unknown network keeps the last known one: WIFI, "", CELLULAR is still noticed as a change
  // at the third reading.
  call.ownHealth = { ...health, networkType: health.networkType || before?.networkType || '' };

  const { isVideoCall, audioRoute, callQuality } = stateOf(call);
  // People who only watch need no camera.
  const hasLostCamera = isVideoCall && call.wantsCamera && !health.cameraPermission;
  // The first report can't find a headset lost, as there is no earlier reading to compare with.
  const hasLostHeadset =
    audioRoute === 'bluetooth' && before?.bluetoothAvailable === true && !health.bluetoothAvailable;
  // The microphone entry has no comparison with the earlier reading, so it returns with every
  // report until access is back or a later entry outranks it.
  const notice = lastNotice([
    [
      hasChanged(before?.networkType ?? '', health.networkType),
      'Your network changed. Stabilising the call…',
    ],
    [
      !health.microphonePermission,
      'Microphone access was lost. The other person may not hear you.',
    ],
    [hasLostCamera, 'Camera access was lost. Video has been stopped.'],
    [hasLostHeadset, 'Bluetooth audio disconnected. Switched to phone audio.'],
    [
      health.powerSaveMode && !before?.powerSaveMode,
      'Battery-saver mode is active. Call stability may be affected.',
    ],
    [
      isHot(health.thermalStatus) && health.thermalStatus !== before?.thermalStatus,
      'Your phone is running hot. Video performance may be reduced.',
    ],
  ]);
  if (notice) showNotice(call, notice);

  const tell = (event: string, more = {}) =>
    sendCallControl(call, 'call_context_event', { event, ...more });
  if (!health.microphonePermission) await tell('permission_lost', { media: 'microphone' });
  if (hasLostCamera) {
    await stopCamera(call);
    await tell('permission_lost', { media: 'camera' });
  }
  // Changing the route makes the store start a new run. Its report doesn't find the headset lost
  // again, because ownHealth already says that it is unavailable. This report still continues to
  // its end.
  if (hasLostHeadset) {
    await setAudioOutput(call.engine, 'earpiece');
    await tell('bluetooth_lost');
  }
  // Here cameraPermission means that no camera in use was lost. A phone in an audio call, or one
  // that only watches, sends true even without the permission.
  const told: CallHealth = {
    ...health,
    cameraPermission: !hasLostCamera,
    internetQuality: callQuality,
  };
  await sendCallControl(call, 'health_update', told);
  if (hadMobileCall) await tell('cellular_incoming');
}

async function stopCamera(call: Call): Promise<void> {
  // Must be cleared, or each later report would find the camera lost again. A failure to switch it
  // off is ignored so that the others still get their messages.
  call.wantsCamera = false;
  show(call, { isCamOff: true });
  await call.room.setCamera(false).catch(() => {});
}
