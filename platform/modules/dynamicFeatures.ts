import { DeviceEventEmitter, type TurboModule, TurboModuleRegistry } from 'react-native';

import type { DynamicFeatures } from './dynamicFeatures.types';

export const dynamicFeatures: DynamicFeatures | null = TurboModuleRegistry.get<
  DynamicFeatures & TurboModule
>('OrvantaDynamicFeatures');

/** Follows every change of a feature's state for as long as the app runs. */
export function onDynamicFeatureState(listener: (event: unknown) => void): void {
  DeviceEventEmitter.addListener('OrvantaDynamicFeatureState', listener);
}
