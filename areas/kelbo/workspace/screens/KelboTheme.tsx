/*
 * Turns the chosen palette of five or six tones into the full set of colours that the shared
 * components expect. The store's theme picks one of the sets, and the context hands it to
 * everything inside.
 */
import type { PropsWithChildren } from 'react';
import { useStore } from 'zustand';

import { mixColours } from '@/base/mixColours';
import { translucent } from '@/ui/colors';
import { type Colors, darkColors, ThemeColors } from '@/ui/theme';
import { type KelboPalette, kelboThemes, type Preferences } from '../preferences';

/** Marks what waits: applications, uploads, and opportunities. The colour `pending`. */
const GOLD = '#E7B95A';
/** Marks what was refused or blocked, and errors. The colour `dangerText`. */
const DANGER = '#F08B8B';

/**
 * The dark colours come first, so they remain wherever the palette sets nothing. Text on the
 * accent takes the background's colour.
 */
const colorsOf = ({ bg, panel, border, text, muted, accent }: KelboPalette): Colors => ({
  ...darkColors,
  background: bg,
  bar: mixColours(bg, panel, 0.3),
  surface: panel,
  raised: mixColours(panel, text, 0.07),
  pressed: mixColours(panel, text, 0.14),
  border,
  outline: mixColours(panel, muted, 0.5),
  text,
  softText: mixColours(muted, text, 0.5),
  mutedText: muted,
  disabledText: mixColours(panel, muted, 0.6),
  accent,
  onAccent: bg,
  accentSoft: translucent(accent, 0.12),
  pending: GOLD,
  warning: GOLD,
  warningSoft: translucent(GOLD, 0.12),
  dangerText: DANGER,
  dangerSoft: translucent(DANGER, 0.12),
  idleTab: muted,
  link: accent,
});

/**
 * Built once when the module loads: a theme keeps the same object, so drawing again doesn't change
 * the context's value.
 */
const colors = {
  'Executive Teal': colorsOf(kelboThemes['Executive Teal']),
  'Professional Workspace': colorsOf(kelboThemes['Professional Workspace']),
  'Executive Gold': colorsOf(kelboThemes['Executive Gold']),
};

/** Gives all of `ui/` the colours of the chosen theme. */
export function KelboTheme({
  preferences,
  children,
}: PropsWithChildren<{ preferences: Preferences }>) {
  const theme = useStore(preferences.store, (now) => now.theme);
  return <ThemeColors value={colors[theme]}>{children}</ThemeColors>;
}
