/*
 * Finds the main colours of a logo and derives a card's colours from them. The picture is drawn
 * small, its pixels are counted in coarse groups, and the mean of each large group becomes a hex
 * colour. The most vivid of these is then darkened for the background and lightened for the
 * accent.
 */
import { Resvg } from '@resvg/resvg-js';

import { channelsOf, mixColours } from '../../../../base/mixColours';
import { luminance } from '../../../../contract/cards/colours';
import type { BcgAssetPalette } from '../../../../contract/cards/records';
import type { Asset } from '../assets';

const sampleSize = 48;
/** Colours closer than this look like one. */
const coarseness = 48;

/** The colours that a logo is made of, the most frequent first, and how a card can take them up. */
export function paletteOf({ contentType, bytes }: Asset): BcgAssetPalette {
  const uri = `data:${contentType};base64,${Buffer.from(bytes).toString('base64')}`;
  const size = `width="${sampleSize}" height="${sampleSize}"`;
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" ${size}><image href="${uri}" ${size}/></svg>`;
  const { pixels } = new Resvg(picture).render();
  const groups = new Map<string, { count: number; sum: [number, number, number] }>();
  for (let place = 0; place < pixels.length; place += 4) {
    const [red = 0, green = 0, blue = 0, opacity = 0] = pixels.subarray(place, place + 4);
    // Pixels that are largely see-through don't count, or an empty ground would pass for a colour.
    if (opacity < 200) continue;
    // For example, 200, 30, 10 and 210, 40, 20 both give "4,1,0" and share a group, whose mean is
    // #CD230F.
    const name = [red, green, blue].map((value) => Math.round(value / coarseness)).join();
    const group = groups.get(name) ?? { count: 0, sum: [0, 0, 0] };
    group.count += 1;
    group.sum = [group.sum[0] + red, group.sum[1] + green, group.sum[2] + blue];
    groups.set(name, group);
  }
  const colours = [...groups.values()]
    .sort((one, other) => other.count - one.count)
    .slice(0, 6)
    .map(({ count, sum }) => toHex(sum.map((value) => value / count)));
  return { colors: colours.map((color) => ({ color })), suggested: suggestionFrom(colours) };
}

const toHex = (channels: number[]) =>
  `#${channels.map((value) => Math.round(value).toString(16).padStart(2, '0')).join('')}`.toUpperCase();

/** A dark ground in the logo's own hue, white words, and its liveliest colour for the rest. */
function suggestionFrom(colours: string[]): BcgAssetPalette['suggested'] {
  const liveliest = [...colours].sort((one, other) => liveliness(other) - liveliness(one))[0];
  // A picture without opaque pixels leaves no colours, and so no suggestion.
  if (!liveliest) return undefined;
  let background = liveliest;
  // Small steps stop soon after the limit, so that the hue stays recognisable.
  while (luminance(background) > 0.05) background = mixColours(background, '#000000', 0.1);
  let accent = liveliest;
  while (luminance(accent) < 0.3) accent = mixColours(accent, '#FFFFFF', 0.1);
  return { background, text: '#FFFFFF', accent };
}

/**
 * The gap between the strongest and the weakest channel; greys have none and come last.
 */
function liveliness(colour: string): number {
  const channels = channelsOf(colour);
  return Math.max(...channels) - Math.min(...channels);
}
