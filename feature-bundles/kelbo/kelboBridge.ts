import { BackHandler } from 'react-native';

import { type CoreTarget, openCoreRoute } from '@/areas/modules/coreNavigation';
import { findFeatureBridge } from '@/platform/modules/featureBridge';

const bridge = findFeatureBridge('KelboFeatureBridge');

/** Back to the Services tab. If the main app doesn't answer, at least closes this screen. */
export async function leaveKelbo(): Promise<void> {
  if (!bridge?.closeFeature) {
    BackHandler.exitApp();
    return;
  }
  try {
    await bridge.closeFeature();
  } catch (error) {
    console.warn('[Kelbo] Services return failed', error);
    BackHandler.exitApp();
  }
}

export async function openKelboCoreRoute(target: CoreTarget): Promise<void> {
  try {
    await openCoreRoute(bridge, target);
  } catch (error) {
    console.warn('[Kelbo] Core route handoff failed', error);
  }
}
