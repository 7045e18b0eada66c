import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { Ringtone } from './ringtone.types';

/** The rest of this module comes with the screen that chooses ringtones. */
export const ringtone: Ringtone | null = TurboModuleRegistry.get<Ringtone & TurboModule>(
  'OrvantaRingtone',
);
