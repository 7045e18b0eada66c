// Creates the sounds of calls: node scripts/make-dial-tones.mjs
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import { waveFile } from './waveFile.mjs';

const assets = join(import.meta.dirname, '../assets');
const folder = join(assets, 'dialtones');
// The quality of a telephone line.
const rate = 8000;

/** For incoming calls in browsers. Phones use their own ringtone. */
const ringtone = {
  tones: [523, 659, 784],
  rhythm: [0.18, 0.06, 0.18, 0.06, 0.5, 1.8],
  edge: 0.08,
};

/**
 * The tones that callers hear while they wait. Rhythms alternate between sound and silence, in
 * seconds. `beat` is the number of pulses per second.
 */
const tones = {
  'did-oz': { tones: [400, 425], rhythm: [1, 3] },
  'airtel-ng': { tones: [425], rhythm: [0.8, 0.4, 0.8, 2] },
  'glo-ng': { tones: [400], beat: 8, rhythm: [1.2, 2.8] },
  'ng-standard': { tones: [425], rhythm: [1, 3] },
  ghana: { tones: [400], rhythm: [0.4, 0.2, 0.4, 2] },
  'south-africa': { tones: [400], beat: 33, rhythm: [0.4, 0.2, 0.4, 2] },
  india: { tones: [400], beat: 25, rhythm: [0.4, 0.2, 0.4, 2] },
  us: { tones: [440, 480], rhythm: [2, 3] },
  uk: { tones: [400, 450], rhythm: [0.4, 0.2, 0.4, 2] },
  europe: { tones: [425], rhythm: [1, 4] },
  japan: { tones: [400], beat: 16, rhythm: [1, 2] },
  brazil: { tones: [425], rhythm: [1, 4] },
  intl: { tones: [425], rhythm: [1.5, 3] },
  'business-soft': { tones: [392, 494, 587], rhythm: [1.6, 2.4], edge: 0.4 },
  'digital-clear': { tones: [660, 880], rhythm: [0.15, 0.1, 0.15, 0.1, 0.15, 2.35], edge: 0.03 },
};

/** The rows and columns of the keys have a frequency each; a key sounds both of its own. */
const keyRows = { 697: '123', 770: '456', 852: '789', 941: '*0#' };
const keyColumns = [1209, 1336, 1477];
const fileNames = { '*': 'star', '#': 'hash' };

function render({ tones: frequencies, beat = 0, rhythm, edge = 0.02 }) {
  const parts = rhythm.map((seconds, index) => {
    const length = Math.round(seconds * rate);
    if (index % 2) return new Float64Array(length);
    return Float64Array.from({ length }, (_, sample) => {
      const time = sample / rate;
      const sum = frequencies.reduce((all, hertz) => all + Math.sin(2 * Math.PI * hertz * time), 0);
      const swell = beat ? 0.5 - 0.5 * Math.cos(2 * Math.PI * beat * time) : 1;
      // Fades in and out, as hard edges would click.
      const edges = Math.min(1, time / edge, (seconds - time) / edge);
      return (sum / frequencies.length) * swell * edges * 0.35;
    });
  });
  return parts.flatMap((part) => [...part]);
}

mkdirSync(folder, { recursive: true });
writeFileSync(join(assets, 'ringtone.wav'), waveFile(render(ringtone), rate));
for (const [name, tone] of Object.entries(tones)) {
  writeFileSync(join(folder, `${name}.wav`), waveFile(render(tone), rate));
}
mkdirSync(join(assets, 'dtmf'), { recursive: true });
for (const [row, keys] of Object.entries(keyRows)) {
  for (const [column, key] of [...keys].entries()) {
    const tone = { tones: [Number(row), keyColumns[column]], rhythm: [0.16], edge: 0.008 };
    const file = join(assets, 'dtmf', `${fileNames[key] ?? key}.wav`);
    writeFileSync(file, waveFile(render(tone), rate));
  }
}
