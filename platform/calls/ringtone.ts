import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { Ringtone } from './ringtone.types';

export const ringtone: Ringtone | null = TurboModuleRegistry.get<Ringtone & TurboModule>(
  'OrvantaRingtone',
);
