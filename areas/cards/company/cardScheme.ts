import { mixColours } from '@/base/mixColours';
import { contrast, readableContrast } from '@/contract/cards/colours';
import type { BcgCardFace } from '@/contract/cards/document';
import { inkOn, leastContrast, lightInk } from '../colours/readableInk';
import type { BcgBusinessDetails } from './details';

export const cardHeight = 600;

/** Where bands of colour begin and end: as evenly as the lines of text between them allow. */
export function bandEdges(count: number, { elements }: BcgCardFace): number[] {
  const isFree = (y: number) =>
    elements.every(
      (element) =>
        element.kind !== 'text' ||
        y < element.y - element.fontSize * 0.8 ||
        y > element.y + element.fontSize * 0.3,
    );
  const distances = Array.from({ length: 60 }, (_, distance) => distance);
  return Array.from({ length: count + 1 }, (_, place) => {
    const even = (place * cardHeight) / count;
    if (place === 0 || place === count) return even;
    const free = distances.flatMap((distance) => [even - distance, even + distance]).find(isFree);
    return free ?? even;
  });
}

export type Tone = 'ink' | 'muted';

export interface Scheme {
  /** As chosen. Only a gradient whose words nobody could read is shaded. */
  fills: string[];
  edges: number[];
  accent: string;
  /** The colour of words with this base line and size. */
  colourOf: (tone: Tone, y: number, size: number) => string;
}

export function schemeOf(
  colours: string[],
  arrangement: BcgBusinessDetails['colourArrangement'],
  edges: number[],
): Scheme {
  const first = colours[0] as string;
  const isReadable = leastContrast(inkOn(colours), colours) >= readableContrast;
  const fills =
    arrangement === 'gradient' && !isReadable
      ? colours.map((colour) => readableUnder(inkOn([first]), colour))
      : colours;
  const groundsAt = (y: number, size: number) => {
    if (arrangement === 'gradient') return fills;
    if (arrangement !== 'sectional') return [first];
    return fills.filter(
      (_fill, place) => (edges[place] ?? 0) < y && (edges[place + 1] ?? 0) > y - size * 0.7,
    );
  };
  return {
    fills,
    edges,
    accent: colours[1] ?? first,
    colourOf(tone, y, size) {
      const grounds = groundsAt(y, size);
      const ink = inkOn(grounds);
      const soft = ink === lightInk ? '#DFE7EF' : '#334B61';
      return tone === 'muted' && leastContrast(soft, grounds) >= readableContrast ? soft : ink;
    },
  };
}

/** The colour itself where the ink reads on it; else the nearest shade where it does. */
function readableUnder(ink: string, colour: string): string {
  const away = ink === lightInk ? '#000000' : '#FFFFFF';
  let shade = colour;
  for (let share = 0.02; contrast(ink, shade) < readableContrast; share += 0.02) {
    shade = mixColours(colour, away, share);
  }
  return shade;
}
