/*
 * Turns a gradient into text for editing and back into numbers for the card. The draft keeps raw
 * strings, so a half-typed number survives until readGradient judges the whole. A new draft has
 * stop objects of its own, and editing them leaves the default as it was.
 */
import type { BcgBackgroundDesign, BcgGradientStop } from '@/contract/cards/document';
import { isColour } from './palettes';

/** A gradient as it is typed, digit by digit. */
export interface GradientDraft {
  type: BcgBackgroundDesign['type'];
  angle: string;
  stops: Record<keyof BcgGradientStop, string>[];
}

const defaultGradient: BcgBackgroundDesign = {
  type: 'linear',
  angle: 0,
  stops: [
    { color: '#07152C', offset: 0, opacity: 1 },
    { color: '#2C628C', offset: 0.5, opacity: 1 },
    { color: '#EDBD69', offset: 1, opacity: 1 },
  ],
};

export const mostStops = 8;
export const fewestStops = 2;

const stopDraft = ({ color, offset, opacity }: BcgGradientStop) => ({
  color,
  offset: String(offset),
  opacity: String(opacity),
});

export const gradientDraft = ({ type, angle, stops } = defaultGradient): GradientDraft => ({
  type,
  angle: String(angle),
  stops: stops.map(stopDraft),
});

/** Adds a white stop at the end of the gradient. */
export const withStop = (draft: GradientDraft): GradientDraft => {
  if (draft.stops.length >= mostStops) return draft;
  const added = stopDraft({ color: '#FFFFFF', offset: 1, opacity: 1 });
  // Sorting is stable, so the white stop lands behind one that is already at 1. The spread makes a
  // new array first, since sort works in place.
  const stops = [...draft.stops, added].sort((a, b) => Number(a.offset) - Number(b.offset));
  return { ...draft, stops };
};

/**
 * Text that is no number arrives as NaN, which fails both comparisons and so counts as outside.
 */
const isWithin = (value: number, least: number, most: number) => value >= least && value <= most;

/** The gradient that was typed, or null while something in it makes no sense. */
export function readGradient({ type, angle, stops }: GradientDraft): BcgBackgroundDesign | null {
  const read = stops.map(({ color, offset, opacity }) => ({
    color,
    offset: Number(offset),
    opacity: Number(opacity),
  }));
  // Each offset is held against the one before it, the first against 0: in 0, 0.5, 0.2 the last
  // fails against 0.5.
  const areValid = read.every(
    ({ color, offset, opacity }, place) =>
      isColour(color) &&
      isWithin(offset, read[place - 1]?.offset ?? 0, 1) &&
      isWithin(opacity, 0, 1),
  );
  const areEnough = isWithin(read.length, fewestStops, mostStops);
  const isTurned = isWithin(Number(angle), -360, 360);
  return areValid && areEnough && isTurned ? { type, angle: Number(angle), stops: read } : null;
}
