/** The red, green and blue of "#rgb", "#rrggbb" and their forms with an opacity, from 0 to 1. */
function channelsOf(color: string): number[] | null {
  const digits = /^#([\da-f]{3,8})$/i.exec(color)?.[1];
  if (!digits) return null;
  const each = digits.length < 6 ? 1 : 2;
  return [0, 1, 2].map((place) => {
    const channel = digits.slice(place * each, (place + 1) * each);
    return parseInt(each === 1 ? channel + channel : channel, 16) / 255;
  });
}

const weights = [0.2126, 0.7152, 0.0722];

const luminanceOf = (channels: number[]): number =>
  channels.reduce((sum, channel, place) => {
    const linear = channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
    return sum + linear * (weights[place] ?? 0);
  }, 0);

function contrastOf(one: number[], other: number[]): number {
  const [dark = 0, light = 0] = [luminanceOf(one), luminanceOf(other)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05);
}

const hexOf = (channels: number[]): string =>
  `#${channels
    .map((channel) =>
      Math.round(channel * 255)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`;

const leastContrast = 4.5;
const white = [1, 1, 1];
const black = [0, 0, 0];

const endOf = (behind: number[]) =>
  contrastOf(white, behind) > contrastOf(black, behind) ? white : black;

/**
 * The colour itself where words in it can be read on that background, else the nearest shade of it
 * that can. A writer may choose black on a white page; the reader's bubble is dark.
 */
export function legibleOn(background: string, color: string): string {
  const behind = channelsOf(background);
  const wished = channelsOf(color);
  if (!behind || !wished || contrastOf(wished, behind) >= leastContrast) return color;
  const end = endOf(behind);
  for (let part = 0.1; part < 1; part += 0.1) {
    const mixed = wished.map((channel, place) => channel + ((end[place] ?? 0) - channel) * part);
    if (contrastOf(mixed, behind) >= leastContrast) return hexOf(mixed);
  }
  return hexOf(end);
}

/** The usual colour of words where it can be read, else black or white. */
export function wordsOn(background: string, usual: string): string {
  const behind = channelsOf(background);
  return behind && legibleOn(background, usual) !== usual ? hexOf(endOf(behind)) : usual;
}
