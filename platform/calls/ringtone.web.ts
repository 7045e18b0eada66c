/*
 * Rings in the page with a looped sound and a repeated vibration. What is running is kept here, so
 * that a second start adds nothing and a stop finds both.
 */
import { startLoop } from '../sound/sounds';
import type { PlayingSound } from '../sound/sounds.types';
import { vibrate } from '../touch/vibration';
import type { Ringtone } from './ringtone.types';

const volume = 0.6;

/** In ms: a pause, a vibration, a pause, and so on. */
const vibration = [0, 400, 250, 400, 250, 700];
/**
 * The pattern's sum, 400 + 250 + 400 + 250 + 700, so each repeat begins as the last one ends.
 */
const vibrationLength = 2000;

let sound: Promise<PlayingSound> | null = null;
let vibrating: ReturnType<typeof setInterval> | undefined;
let isSilent = false;

/** Browsers ring only while the page is open. */
export const ringtone: Ringtone | null = {
  async setIncomingRingtonePreference(mode) {
    isSilent = mode === 'vibrate';
  },
  async startRingtone() {
    if (!vibrating) vibrate(vibration);
    vibrating ??= setInterval(() => vibrate(vibration), vibrationLength);
    if (isSilent) return;
    sound ??= startLoop('assets/ringtone.wav', volume);
    await sound;
  },
  async stopRingtone() {
    clearInterval(vibrating);
    vibrating = undefined;
    vibrate([0]);
    // Taken out before the wait, so that a new start meanwhile loads its own sound.
    const playing = sound;
    sound = null;
    (await playing)?.stop();
  },
};
