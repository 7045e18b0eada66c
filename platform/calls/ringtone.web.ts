import { startLoop } from '../sound/sounds';
import type { PlayingSound } from '../sound/sounds.types';
import type { Ringtone } from './ringtone.types';

const volume = 0.6;

let sound: Promise<PlayingSound> | null = null;
let isSilent = false;

/** Browsers ring only while the page is open. */
export const ringtone: Ringtone | null = {
  async setIncomingRingtonePreference(mode) {
    isSilent = mode === 'vibrate';
  },
  async startRingtone() {
    if (isSilent) return;
    sound ??= startLoop('assets/ringtone.wav', volume);
    await sound;
  },
  async stopRingtone() {
    const playing = sound;
    sound = null;
    (await playing)?.stop();
  },
};
