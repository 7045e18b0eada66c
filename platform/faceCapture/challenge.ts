import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { FaceChallenge } from './challenge.types';

/** The app's own Android module for it; null in a build without. */
export const faceChallenge: FaceChallenge | null = TurboModuleRegistry.get<
  FaceChallenge & TurboModule
>('OrvantaHVChallenge');
