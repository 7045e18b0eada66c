/*
 * Looks up the native module by its registered name, with null where a build lacks it.
 */
import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { LaunchIntents } from './launchIntents.types';

export const launchIntents: LaunchIntents | null = TurboModuleRegistry.get<
  LaunchIntents & TurboModule
>('OrvantaShareIntent');
