/*
 * Reads the phone's condition for the call's health, and asks whether a mobile call has just come
 * in. Native answers pass through answerOf, which makes empty fields of a missing or failed one,
 * so every value below has its own fallback.
 */
import { type Fields, fieldsOf, firstText } from '@/base/fields';
import { currentAppPhase } from '@/platform/app/appState';
import { isRefused } from '@/platform/calls/callPermissions';
import { callService } from '@/platform/calls/callService';
import { networkType } from '@/platform/network/network';
import type { DeviceHealth } from '../engine/health/health.types';
import { findAudioRoutes } from './callAudio';

/** What the phone can't tell is unknown, and the rest still counts. */
const answerOf = async (question?: Promise<unknown>): Promise<Fields> =>
  fieldsOf(await question?.catch(() => null));

export async function readHealth(): Promise<DeviceHealth> {
  // Asked together, as no answer depends on another. A failed permission check counts as not
  // refused, so it doesn't report a missing microphone.
  const [battery, device, routes, network, lacksMicrophone, lacksCamera] = await Promise.all([
    answerOf(callService?.getBatteryStatus?.()),
    answerOf(callService?.getCallDeviceHealth?.()),
    answerOf(findAudioRoutes()),
    networkType().catch(() => ''),
    isRefused('microphone').catch(() => false),
    isRefused('camera').catch(() => false),
  ]);
  // An unknown battery level is null, not 0. For bluetooth, the device's own answer wins even if
  // it is false, and the audio routes count only without one.
  return {
    networkType: network,
    batteryPercent: typeof battery.percent === 'number' ? battery.percent : null,
    charging: battery.charging === true,
    powerSaveMode: device.powerSaveMode === true,
    thermalStatus: firstText(device, 'thermalLabel') || 'none',
    bluetoothAvailable: (device.bluetoothAvailable ?? routes.bluetooth) === true,
    microphonePermission: !lacksMicrophone,
    cameraPermission: !lacksCamera,
    appState: currentAppPhase(),
  };
}

/** In milliseconds. */
const mobileCallAge = 12_000;

/**
 * A failed or missing answer has no type, and so gives false.
 */
export async function takeMobileCall(): Promise<boolean> {
  const event = await answerOf(callService?.consumeRecentCellularCallEvent?.(mobileCallAge));
  return event.type === 'cellular_incoming';
}
