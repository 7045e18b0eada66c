// Generates the chat's sounds: node scripts/make-chat-sounds.mjs. Sent messages rise quickly;
// received ones are lower, fall, and ring longer.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import { waveFile } from './waveFile.mjs';

const folder = join(import.meta.dirname, '../assets/chat-sounds');
/**
 * Samples per second. The highest tone this can carry is half of it, 8000 Hz.
 */
const rate = 16_000;

/** Each voice's partials: multiple of the note's frequency, loudness, seconds to fade. */
const voices = {
  soft: [
    [1, 1, 0.09],
    [2, 0.18, 0.05],
    [3, 0.04, 0.03],
  ],
  wood: [
    [1, 1, 0.05],
    [3.93, 0.25, 0.015],
    [9.2, 0.06, 0.006],
  ],
  glass: [
    [1, 1, 0.11],
    [2.76, 0.3, 0.05],
    [5.4, 0.1, 0.025],
  ],
  bell: [
    [0.5, 0.25, 0.13],
    [1, 1, 0.11],
    [1.19, 0.35, 0.08],
    [2, 0.4, 0.05],
    [3.01, 0.12, 0.03],
  ],
  pluck: [
    [1, 1, 0.07],
    [2, 0.5, 0.045],
    [3, 0.33, 0.03],
    [4, 0.2, 0.02],
    [5, 0.12, 0.015],
  ],
};

/**
 * The notes of a step begin together, in semitones. `gap`: seconds between steps; `attack`: seconds
 * to full loudness; `bend`: where a note's pitch starts.
 */
const sounds = [
  { name: 'Kim', voice: 'soft', steps: [[0], [7]], gap: 0.06 },
  { name: 'Flip', voice: 'wood', steps: [[0], [12]], gap: 0.045 },
  { name: 'Seem', voice: 'soft', steps: [[4]], attack: 0.05 },
  { name: 'Tang', voice: 'pluck', steps: [[5]] },
  { name: 'Lilt', voice: 'soft', steps: [[5], [12], [9]], gap: 0.05 },
  { name: 'Halo', voice: 'glass', steps: [[2, 9]], attack: 0.02 },
  { name: 'Pling', voice: 'glass', steps: [[12]] },
  { name: 'Dew', voice: 'soft', steps: [[10]], bend: -9 },
  { name: 'Nova', voice: 'glass', steps: [[0], [5], [12]], gap: 0.035 },
  { name: 'Echo', voice: 'wood', steps: [[7], [7], [7]], gap: 0.065, fade: 0.45 },
  { name: 'Glint', voice: 'glass', steps: [[14], [17]], gap: 0.03 },
  { name: 'Peal', voice: 'bell', steps: [[3], [10]], gap: 0.07 },
  { name: 'Mist', voice: 'soft', steps: [[7, 14, 19]], attack: 0.08 },
  { name: 'Luma', voice: 'pluck', steps: [[0, 4, 7]], attack: 0.012 },
  { name: 'Tink', voice: 'wood', steps: [[16]] },
  { name: 'Ripple', voice: 'soft', steps: [[3], [6], [9]], gap: 0.055, bend: -5 },
  { name: 'Bloom', voice: 'bell', steps: [[0, 7]], attack: 0.04 },
  { name: 'Muse', voice: 'pluck', steps: [[0], [2], [7]], gap: 0.05 },
  { name: 'Vela', voice: 'soft', steps: [[2, 14]], attack: 0.02, bend: 5 },
  { name: 'Chime', voice: 'bell', steps: [[0], [4], [7], [12]], gap: 0.04 },
];

/**
 * `base` is the frequency in Hz of pitch 0, and `ring` stretches the fading of each partial.
 * Reversing the steps turns Kim's rise from 0 to 7 into a fall from 7 to 0.
 */
const kinds = {
  send: { base: 587, seconds: 0.17, ring: 0.8, ordered: (steps) => steps },
  receive: { base: 440, seconds: 0.3, ring: 1.4, ordered: (steps) => steps.toReversed() },
};

/**
 * Adds up a decaying sine for each partial of each note, then evens out the loudness of the sum.
 */
function render(sound, { base, seconds, ring, ordered }) {
  const { voice, steps, gap = 0, attack = 0.006, bend = 0, fade = 1 } = sound;
  // The last step starts after all gaps and still gets the full `seconds`. Kim as a sent sound
  // lasts 0.17 + 0.006 + 0.06 = 0.236 seconds, or 3776 samples.
  const length = seconds + attack + gap * (steps.length - 1);
  const samples = new Float64Array(Math.round(rate * length));
  // Echo's `fade` of 0.45 makes its three steps 1, 0.45 and about 0.2 loud.
  const notes = ordered(steps).flatMap((pitches, step) =>
    pitches.map((pitch) => ({ pitch, start: step * gap, loudness: fade ** step })),
  );
  for (const { pitch, start, loudness } of notes) {
    for (const [ratio, level, decay] of voices[voice]) {
      let phase = 0;
      for (let index = Math.round(start * rate); index < samples.length; index += 1) {
        const time = index / rate - start;
        // The bend dies away within a few hundredths of a second. Dew starts nine semitones below
        // its pitch of 10, at 1, and after 25 ms is only about 3.3 below.
        const bent = pitch + bend * Math.exp(-time / 0.025);
        const frequency = base * ratio * 2 ** (bent / 12);
        // Summing the phase sample by sample keeps the wave unbroken while the frequency changes.
        // It comes before the check below, so that a partial which is skipped for a while returns
        // in step.
        phase += (2 * Math.PI * frequency) / rate;
        // Frequencies near half the sample rate would alias into wrong tones.
        if (frequency > rate * 0.45) continue;
        const rise = time < attack ? Math.sin(((time / attack) * Math.PI) / 2) ** 2 : 1;
        // Fading starts only when the attack is over. In `decay * ring` seconds a partial drops to
        // about 37 %: 0.072 for the soft voice's first one when sent, 0.126 when received.
        const fall = Math.exp(-Math.max(0, time - attack) / (decay * ring));
        samples[index] += Math.sin(phase) * level * loudness * rise * fall;
      }
    }
  }
  return evenLoudness(samples);
}

/** Gives all sounds the same peak, and fades their end to silence. */
function evenLoudness(samples) {
  // The loudness is the highest root mean square of any window of 50 ms, or 800 samples, moved on
  // by 160 each time. At least one window has to fit, or `loudest` stays 0 and the division below
  // fails; the shortest sound has 2816 samples.
  const span = rate * 0.05;
  let loudest = 0;
  for (let start = 0; start + span <= samples.length; start += span / 5) {
    const part = samples.subarray(start, start + span);
    loudest = Math.max(loudest, Math.sqrt(part.reduce((sum, value) => sum + value ** 2, 0) / span));
  }
  const tail = rate * 0.1;
  return samples.map((value, index) => {
    const ending = Math.min(1, (samples.length - 1 - index) / tail);
    // Brings the loudest window to 0.22 before the ending is applied. Over the last 0.1 seconds
    // the square lowers the sound, to a quarter at half way and to zero at the last sample, so
    // that it doesn't end in a click.
    return (value / loudest) * 0.22 * ending ** 2;
  });
}

mkdirSync(folder, { recursive: true });
for (const [kind, settings] of Object.entries(kinds)) {
  sounds.forEach((sound, index) => {
    // The number is the place in `sounds`: Lilt, the fifth, becomes `send-05.wav` and
    // `receive-05.wav`. A sound inserted before others would renumber them.
    const number = String(index + 1).padStart(2, '0');
    writeFileSync(join(folder, `${kind}-${number}.wav`), waveFile(render(sound, settings), rate));
  });
}
