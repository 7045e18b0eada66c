import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { CallService } from './callService.types';

/** The rest of this service comes with the screens of calls. */
export const callService: CallService | null = TurboModuleRegistry.get<CallService & TurboModule>(
  'OrvantaCallService',
);
