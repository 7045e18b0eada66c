import { type CoreTarget, openCoreRoute } from '@/areas/modules/coreNavigation';
import { findFeatureBridge } from '@/platform/modules/featureBridge';

const bridge = findFeatureBridge('BrovikManagerFeatureBridge');

export const closeFeature = (): void => void bridge?.closeFeature?.();

/** Opens a screen of the main app. If that fails, the module stays open. */
export async function returnToBase(target: CoreTarget, payload: object = {}): Promise<void> {
  try {
    await openCoreRoute(bridge, target, payload);
  } catch (error) {
    console.warn('[BrovikManagerFeature] return-to-base failed', target, error);
  }
}

/** Opens the wallet, at the given receivable if there is one. */
export const openCofra = (receivable?: object | string): Promise<void> =>
  returnToBase(
    'cofra',
    typeof receivable === 'object' ? receivable : { receivableRef: receivable ?? '' },
  );
