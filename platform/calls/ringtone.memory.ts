import type { Ringtone } from './ringtone.types';

/** Empty until a unit test adds functions. */
export const ringtone: Ringtone = {};
