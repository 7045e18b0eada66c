/*
 * Plays one waiting tone at a time, looped for a call or once as a preview. Both starters go
 * through play, which silences the tone before it and then waits for the new one to load.
 * `current` holds the tone that sounds, while the tickets from `begin` tell a load that is still
 * wanted from one that was overtaken.
 */
import { latestOnly } from '@/base/async';
import { startLoop, startSound } from '@/platform/sound/sounds';
import type { PlayingSound } from '@/platform/sound/sounds.types';

/** The tones that callers can choose to hear while they wait. */
export const DIAL_TONE_LIST = [
  { id: 'did-oz', label: 'MTN Nigeria' },
  { id: 'airtel-ng', label: 'Airtel Nigeria' },
  { id: 'glo-ng', label: 'Glo Nigeria' },
  { id: 'ng-standard', label: 'Nigeria Standard' },
  { id: 'ghana', label: 'Ghana' },
  { id: 'south-africa', label: 'South Africa' },
  { id: 'india', label: 'India' },
  { id: 'us', label: 'US/Canada' },
  { id: 'uk', label: 'United Kingdom' },
  { id: 'europe', label: 'Europe Standard' },
  { id: 'japan', label: 'Japan' },
  { id: 'brazil', label: 'Brazil' },
  { id: 'intl', label: 'International' },
  { id: 'business-soft', label: 'Business Soft' },
  { id: 'digital-clear', label: 'Digital Clear' },
] as const;

const volume = 0.85;

let current: PlayingSound | null = null;
const begin = latestOnly();

const fileOf = (id: string): string => {
  // An id that is not in the list falls back to the first entry; 'uk' gives
  // assets/dialtones/uk.wav.
  const tone = DIAL_TONE_LIST.find((known) => known.id === id) ?? DIAL_TONE_LIST[0];
  return `assets/dialtones/${tone.id}.wav`;
};

/** Also cancels a tone that is still loading. */
export function stopDialTone(): void {
  // A loading tone is not in `current` yet, so a new ticket is what makes its load unwanted.
  begin();
  current?.stop();
  current = null;
}

/** Never throws, as calls work without a tone. */
async function play(name: string, start: () => Promise<PlayingSound>): Promise<void> {
  stopDialTone();
  // Taken after stopDialTone, which draws a ticket itself and would outdate this one.
  const isWanted = begin();
  try {
    const sound = await start();
    // A stop or another start may have come during the wait; the late sound is then silenced and
    // `current` left alone.
    if (isWanted()) current = sound;
    else sound.stop();
  } catch (error) {
    console.warn(`${name} error:`, error);
  }
}

export const startDialTone = (id: string): Promise<void> =>
  play('startDialTone', () => startLoop(fileOf(id), volume));

/** Plays the tone once. */
export const previewDialTone = (id: string): Promise<void> =>
  play('previewDialTone', () => startSound(fileOf(id), volume, () => {}));
