/*
 * Looks up a feature's native bridge by its name, and gives null where the app has none
 * registered.
 */
import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { FeatureBridge, FeatureBridgeName } from './featureBridge.types';

export const findFeatureBridge = (name: FeatureBridgeName): FeatureBridge | null =>
  TurboModuleRegistry.get<FeatureBridge & TurboModule>(name);
