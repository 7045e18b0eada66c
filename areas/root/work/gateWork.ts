/*
 * Connects alerts to the native dialog and takes down the launch screen once there is something to
 * show.
 */
import type { WorkItem } from '@/areas/account/work/workItem';
import { installNativeAlertBridge } from '@/base/alerts/alertBus';
import { launchScreen } from '@/platform/app/launchScreen';
import { nativeAlert } from '@/platform/app/nativeAlert';

export const alertBridge: WorkItem = {
  start: () => installNativeAlertBridge(nativeAlert),
};

export const launchScreenDismissal: WorkItem = {
  inputs: (now) => [
    now.agreementAccepted,
    now.hydrated,
    now.navigationReady,
    now.showRestoreAccess,
  ],
  start(now) {
    // A gate does not need the navigation, so it may appear at once; otherwise the launch screen
    // stays until the navigation is ready.
    const isGateShown = now.agreementAccepted !== true || !now.hydrated || now.showRestoreAccess;
    if (!isGateShown && !now.navigationReady) return undefined;
    const frame = requestAnimationFrame(launchScreen.dismiss);
    return () => cancelAnimationFrame(frame);
  },
};
