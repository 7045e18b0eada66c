import { DeviceEventEmitter, type TurboModule, TurboModuleRegistry } from 'react-native';

import type { DynamicFeatures } from './dynamicFeatures.types';

export const dynamicFeatures: DynamicFeatures | null = TurboModuleRegistry.get<
  DynamicFeatures & TurboModule
>('OrvantaDynamicFeatures');

/** Never ends: follows all modules while the app runs. */
export function onDynamicFeatureState(listener: (event: unknown) => void): void {
  DeviceEventEmitter.addListener('OrvantaDynamicFeatureState', listener);
}
