import { textOf } from '@/base/fields';
import type { Wish } from '../records/work/wish';

const yesOrNo = (value: boolean) => (value ? 'Yes' : 'No');

export const constructionFacts = ({ pieces, embroidery, lining }: Wish) => [
  { label: 'Pieces', value: String(pieces || 1) },
  { label: 'Embroidery', value: yesOrNo(embroidery) },
  { label: 'Lining', value: yesOrNo(lining) },
];

export const fabricFacts = ({ fabricSource, fabricType, fabricQty }: Wish) => [
  { label: 'Source', value: fabricSource === 'tailor' ? 'Tailor Source' : 'Client Source' },
  { label: 'Type', value: fabricType || 'Not specified' },
  { label: 'Quantity', value: fabricQty || 'Not specified' },
];

/** Those that have a value. */
export const measurementFacts = ({ measurements }: Pick<Wish, 'measurements'>) =>
  measurements
    .filter(({ value }) => textOf(value).trim())
    .map(({ label, value, unit }) => ({
      label: textOf(label) || 'Measurement',
      value: `${textOf(value)} ${textOf(unit)}`.trim(),
    }));
