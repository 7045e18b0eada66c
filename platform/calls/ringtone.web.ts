import type { Ringtone } from './ringtone.types';

/** Pages never cover a lock screen. */
export const ringtone: Ringtone | null = null;
