import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { CallService } from './callService.types';

export const callService: CallService | null = TurboModuleRegistry.get<CallService & TurboModule>(
  'OrvantaCallService',
);
