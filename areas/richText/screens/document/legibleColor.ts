import { channelsOf, mixColours } from '@/base/mixColours';

/** "#rrggbb" from that, "#rgb" and their forms with an opacity. */
function solid(color: string): string | null {
  const digits = /^#([\da-f]{3,8})$/i.exec(color)?.[1];
  if (!digits) return null;
  const long = digits.length < 6 ? digits.replace(/./g, '$&$&') : digits;
  return `#${long.slice(0, 6)}`;
}

const weights = [0.2126, 0.7152, 0.0722];

const luminanceOf = (color: string): number =>
  channelsOf(color).reduce((sum, value, place) => {
    const channel = value / 255;
    const linear = channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
    return sum + linear * (weights[place] ?? 0);
  }, 0);

function contrastOf(one: string, other: string): number {
  const [dark = 0, light = 0] = [luminanceOf(one), luminanceOf(other)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05);
}

const leastContrast = 4.5;
const white = '#ffffff';
const black = '#000000';

const endOf = (behind: string) =>
  contrastOf(white, behind) > contrastOf(black, behind) ? white : black;

/**
 * The colour itself where words in it can be read on that background, else the nearest shade of it
 * that can. A writer may choose black on a white page; the reader's bubble is dark.
 */
export function legibleOn(background: string, color: string): string {
  const behind = solid(background);
  const wished = solid(color);
  if (!behind || !wished || contrastOf(wished, behind) >= leastContrast) return color;
  const end = endOf(behind);
  for (let part = 0.1; part < 1; part += 0.1) {
    const mixed = mixColours(wished, end, part);
    if (contrastOf(mixed, behind) >= leastContrast) return mixed;
  }
  return end;
}

/** The usual colour of words where it can be read, else black or white. */
export function wordsOn(background: string, usual: string): string {
  const behind = solid(background);
  return behind && legibleOn(background, usual) !== usual ? endOf(behind) : usual;
}
