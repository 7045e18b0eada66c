/*
 * Turns a wish into rows of label and value for display, with words in place of missing values.
 */
import { textOf } from '@/base/fields';
import { lengthIn } from '../clients/measurements/lengthIn';
import type { Wish } from '../records/work/wish';

const yesOrNo = (value: boolean) => (value ? 'Yes' : 'No');

/**
 * No pieces, or 0, shows as 1.
 */
export const constructionFacts = ({ pieces, embroidery, lining }: Wish) => [
  { label: 'Pieces', value: String(pieces || 1) },
  { label: 'Embroidery', value: yesOrNo(embroidery) },
  { label: 'Lining', value: yesOrNo(lining) },
];

/**
 * Any source other than "tailor" reads as the client's.
 */
export const fabricFacts = ({ fabricSource, fabricType, fabricQty }: Wish) => [
  { label: 'Source', value: fabricSource === 'tailor' ? 'Tailor Source' : 'Client Source' },
  { label: 'Type', value: fabricType || 'Not specified' },
  { label: 'Quantity', value: fabricQty || 'Not specified' },
];

/** What isn't a number is marked: nobody should cut by it without asking. */
export const measurementFact = (label: unknown, value: string, unit: string) => {
  // "34" with the unit "in" gives "34 in", and without a unit just "34", thanks to the outer trim.
  // Text that lengthIn can't read, such as "abc", is quoted, gets no unit and takes the danger
  // colour.
  const name = textOf(label) || 'Measurement';
  return lengthIn(value) === null
    ? { label: name, value: `“${value.trim()}” is not a number`, color: 'dangerText' as const }
    : { label: name, value: `${value.trim()} ${unit}`.trim() };
};

/** Those that have a value. */
export const measurementFacts = ({ measurements }: Pick<Wish, 'measurements'>) =>
  measurements
    .filter(({ value }) => textOf(value).trim())
    .map(({ label, value, unit }) => measurementFact(label, textOf(value), textOf(unit)));
