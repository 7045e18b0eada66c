import { requireOptionalNativeModule } from 'expo';

import type { IamKey } from './iamKey.types';

/** Null in builds without the module. */
export const OrvantaIamKey = requireOptionalNativeModule<IamKey>('OrvantaIamKey');
