import { screenColourKey } from './storedKeys';

/** The colours from which people choose for their Settings. The card is behind the menu. */
export const screenColours = [
  { id: 'navy', label: 'Navy', background: '#080F1E', card: 'rgba(10,18,32,0.92)' },
  { id: 'midnight', label: 'Midnight', background: '#050A14', card: 'rgba(10,16,27,0.94)' },
  { id: 'tealNight', label: 'Teal Night', background: '#06181C', card: 'rgba(7,31,35,0.94)' },
  { id: 'plum', label: 'Plum', background: '#120B1D', card: 'rgba(29,15,43,0.94)' },
  { id: 'slate', label: 'Slate', background: '#0D141C', card: 'rgba(20,29,39,0.94)' },
  { id: 'indigo', label: 'Indigo', background: '#0B1024', card: 'rgba(17,24,54,0.94)' },
] as const;

export type ScreenColour = (typeof screenColours)[number];

/** The first one if the phone remembers none, or one that no longer exists. */
export async function readScreenColour(): Promise<ScreenColour> {
  const id = await screenColourKey.get().catch(() => null);
  return screenColours.find((colour) => colour.id === id) ?? screenColours[0];
}

/** Best effort: at worst, the next start shows the colour from before. */
export function storeScreenColour({ id }: ScreenColour): void {
  screenColourKey.set(id).catch(() => {});
}
