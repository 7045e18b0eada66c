import { mixColours } from '@/base/mixColours';

/** Darkens bright fills just enough for a white label to be readable. */
const shade = '#080F1E';

function kind(accent: string, glyph: string, shadeShare: number, tintShare = 0.1) {
  return { accent, glyph, tintShare, fill: mixColours(accent, shade, shadeShare) };
}

export const alertKinds = {
  success: kind('#22C55E', '✓', 0.4),
  info: kind('#1DA1A8', 'i', 0.25),
  warning: kind('#F0C060', '!', 0.5),
  cofra: kind('#F5B82E', 'C', 0.45, 0.12),
  error: kind('#EF4444', '✕', 0.2),
};

export type AlertKind = keyof typeof alertKinds;
