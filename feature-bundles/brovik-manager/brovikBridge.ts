import { type CoreTarget, openCoreRoute } from '@/areas/modules/coreNavigation';
import { findFeatureBridge } from '@/platform/modules/featureBridge';

const bridge = findFeatureBridge('BrovikManagerFeatureBridge');

export const closeFeature = (): void => void bridge?.closeFeature?.();

/** Leads to a place in the main app. When that fails, the feature stays open. */
export async function returnToBase(target: CoreTarget, payload: object = {}): Promise<void> {
  try {
    await openCoreRoute(bridge, target, payload);
  } catch (error) {
    console.warn('[BrovikManagerFeature] return-to-base failed', target, error);
  }
}

/** Opens the wallet, at a receivable when it is given one. */
export const openCofra = (receivable?: object | string): Promise<void> =>
  returnToBase(
    'cofra',
    typeof receivable === 'object' ? receivable : { receivableRef: receivable ?? '' },
  );
