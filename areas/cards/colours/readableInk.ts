import { contrast, readableContrast } from '@/contract/cards/colours';

export const lightInk = '#FFFFFF';
/** In the order in which they are preferred. Black reads where the dark blue just doesn't. */
const inks = [lightInk, '#102239', '#000000'];

export const leastContrast = (ink: string, grounds: string[]): number =>
  Math.min(...grounds.map((ground) => contrast(ink, ground)));

/** The ink that reads on all of these colours, or else the best one. */
export const inkOn = (grounds: string[]): string =>
  inks.find((ink) => leastContrast(ink, grounds) >= readableContrast) ??
  inks.reduce((best, ink) =>
    leastContrast(ink, grounds) > leastContrast(best, grounds) ? ink : best,
  );
