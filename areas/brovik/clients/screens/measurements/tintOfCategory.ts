/*
 * Picks a tint by a category's exact name; a missing or unlisted one gets blue, like the upper
 * body.
 */
import type { tints } from '@/ui/theme';

const categoryTints = new Map<string, keyof typeof tints>([
  ['Upper Body', 'blue'],
  ['Mid Body', 'mint'],
  ['Lower Body', 'sage'],
  ['Full Body', 'sand'],
  ['Traditional', 'mauve'],
]);

/** Of a field's icon. */
export const tintOfCategory = (category = ''): keyof typeof tints =>
  categoryTints.get(category) ?? 'blue';
