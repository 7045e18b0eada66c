import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { IamKey } from './iamKey.types';

/** Null in builds that come without the module. */
export const OrvantaIamKey = TurboModuleRegistry.get<IamKey & TurboModule>('OrvantaIamKey');
