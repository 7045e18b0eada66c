import type { Ringtone } from './ringtone.types';

/** A build without any of it, until a unit test adds what it needs. */
export const ringtone: Ringtone = {};
