import { requireOptionalNativeModule } from 'expo';

import type { IamKey } from './iamKey.types';

/** Null in builds that come without the module. */
export const OrvantaIamKey = requireOptionalNativeModule<IamKey>('OrvantaIamKey');
