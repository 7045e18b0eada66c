import { DeviceEventEmitter, type TurboModule, TurboModuleRegistry } from 'react-native';

import type { CallService } from './callService.types';

export const callService: CallService | null = TurboModuleRegistry.get<CallService & TurboModule>(
  'OrvantaCallService',
);

/** Runs when the person has chosen something outside of the app. Returns the function that ends this. */
export function onPendingCallAction(handler: () => void): () => void {
  const subscription = DeviceEventEmitter.addListener('OrvantaNativeCallAction', handler);
  return () => subscription.remove();
}
