import type { FeatureBridge, FeatureBridgeName } from './featureBridge.types';

/** A feature is a page of its own here, whose place in the history the main app takes over. */
const pageBridge: FeatureBridge = {
  closeFeature: async () => location.replace('/services'),
  openBaseRoute: async (target, payload) =>
    location.replace(`/feature-return?${new URLSearchParams({ target, payload })}`),
};

export const findFeatureBridge = (_name: FeatureBridgeName): FeatureBridge => pageBridge;
