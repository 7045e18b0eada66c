/*
 * Defines the vocabulary of measuring: categories, places on a body figure and the fields offered
 * by default. A field points to its place through `zone`, which holds the key of an entry in
 * `BODY_ZONES`. `blankMeasurements` turns a list of fields into empty entries for a new person,
 * and `newField` makes a field that somebody has named themselves.
 */
import type { BrovikMeasurementEntry } from '../../records/people/clients';
import type { MeasurementField } from '../../records/people/measurements';

/**
 * The default fields use exactly these strings as their `category`, so a renamed one has to change
 * there as well.
 */
export const MEASUREMENT_CATEGORIES = [
  'Upper Body',
  'Mid Body',
  'Lower Body',
  'Full Body',
  'Traditional',
];

interface BodyZone {
  key: string;
  label: string;
  /** Its place on a figure of 100 by 200. */
  x: number;
  /**
   * Counts from 0 to 200, twice the range of `x`: the neck at 44, 16 lies 44% across and 8% along.
   */
  y: number;
}

const zone = (key: string, label: string, x: number, y: number): BodyZone => ({ key, label, x, y });

/**
 * Each zone named by a default field needs an entry here, and `newField` relies on the key 'full'.
 */
export const BODY_ZONES: readonly BodyZone[] = [
  zone('neck', 'Neck', 44, 16),
  zone('shoulder', 'Shoulder', 22, 36),
  zone('chest', 'Chest', 44, 50),
  zone('arm', 'Arm', 15, 60),
  zone('back', 'Back', 72, 64),
  zone('waist', 'Waist', 44, 80),
  zone('hip', 'Hip', 44, 104),
  zone('leg', 'Leg', 40, 130),
  zone('full', 'Full Body', 62, 100),
];

export const usualIcon = 'resize-outline';

/**
 * All five arguments are strings, so the compiler won't notice two that are swapped.
 */
const field = (
  id: string,
  label: string,
  category: string,
  icon: string,
  bodyZone: string,
): MeasurementField => ({ id, label, category, icon, zone: bodyZone });

/** For whoever hasn't chosen any. */
export const DEFAULT_MEASUREMENT_FIELDS: readonly MeasurementField[] = [
  field('f1', 'Chest / Bust', 'Upper Body', 'shirt-outline', 'chest'),
  field('f2', 'Waist', 'Mid Body', 'resize-outline', 'waist'),
  field('f3', 'Hip', 'Lower Body', 'body-outline', 'hip'),
  field('f4', 'Shoulder Width', 'Upper Body', 'expand-outline', 'shoulder'),
  field('f5', 'Sleeve Length', 'Upper Body', 'shirt-outline', 'arm'),
  field('f6', 'Trouser Length', 'Lower Body', 'body-outline', 'leg'),
  field('f7', 'Neck', 'Upper Body', 'radio-button-on-outline', 'neck'),
  field('f8', 'Armhole', 'Upper Body', 'refresh-outline', 'arm'),
  field('f9', 'Back Length', 'Upper Body', 'arrow-down-outline', 'back'),
  field('f10', 'Front Length', 'Upper Body', 'arrow-up-outline', 'chest'),
  field('f11', 'Thigh', 'Lower Body', 'body-outline', 'leg'),
  field('f12', 'Knee', 'Lower Body', 'body-outline', 'leg'),
  field('f13', 'Inseam', 'Lower Body', 'git-merge-outline', 'leg'),
  field('f14', 'Ankle', 'Lower Body', 'footsteps-outline', 'leg'),
  field('f15', 'Cross Back', 'Upper Body', 'swap-horizontal-outline', 'back'),
  field('f16', 'Wrist', 'Upper Body', 'time-outline', 'arm'),
  field('f17', 'Under Bust', 'Upper Body', 'shirt-outline', 'chest'),
  field('f18', 'Dress Length', 'Full Body', 'layers-outline', 'full'),
  field('f19', 'Agbada Width', 'Traditional', 'color-palette-outline', 'full'),
  field('f20', 'Kaftan Length', 'Traditional', 'color-palette-outline', 'full'),
];

/**
 * Used only when the template is empty. Entries made from these have a label and a value, but no
 * id, category or zone.
 */
const DEFAULT_MEASUREMENT_LABELS = [
  'Chest / Bust',
  'Waist',
  'Hip',
  'Shoulder',
  'Sleeve Length',
  'Trouser Length',
];

/** What is measured of somebody new. */
export const blankMeasurements = (
  template: readonly MeasurementField[],
): BrovikMeasurementEntry[] =>
  template.length
    ? template.map((each) => ({ ...each, value: '' }))
    : DEFAULT_MEASUREMENT_LABELS.map((label) => ({ label, value: '' }));

/** Under a category of its own the person finds it again; on the body it belongs to no place. */
export const newField = (label: string, category: string): MeasurementField => ({
  id: String(Date.now()),
  label: label.trim(),
  category,
  icon: usualIcon,
  zone: 'full',
});
