import type { FeatureBridge, FeatureBridgeName } from './featureBridge.types';

/** In a browser a module is a page of its own. The main app replaces it in the history. */
const pageBridge: FeatureBridge = {
  closeFeature: async () => location.replace('/services'),
  openBaseRoute: async (target, payload) =>
    location.replace(`/feature-return?${new URLSearchParams({ target, payload })}`),
};

export const findFeatureBridge = (_name: FeatureBridgeName): FeatureBridge => pageBridge;
