import { clearBackActions } from '../touch/backAction.web';
import type { FeatureBridge, FeatureBridgeName } from './featureBridge.types';

/** A feature is a page of its own here, whose place in the history the main app takes over. */
async function leaveFor(address: string): Promise<void> {
  await clearBackActions();
  location.replace(address);
}

const pageBridge: FeatureBridge = {
  closeFeature: () => leaveFor('/services'),
  openBaseRoute: (target, payload) =>
    leaveFor(`/feature-return?${new URLSearchParams({ target, payload })}`),
};

export const findFeatureBridge = (_name: FeatureBridgeName): FeatureBridge => pageBridge;
