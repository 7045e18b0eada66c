import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { FaceChallenge } from './challenge.types';

/** The app's own Android module, or null in builds without it. */
export const faceChallenge: FaceChallenge | null = TurboModuleRegistry.get<
  FaceChallenge & TurboModule
>('OrvantaHVChallenge');
