import type { Fields } from './fields';
import { procedure } from './procedures';

/** Tailors whose texts contain this one: their name, shop id, address, categories and so on. */
export const findBusinesses = procedure('brovik_find_businesses', {
  p_search: 'text',
}).returns<Fields[]>();

/** What is on offer, the latest change first: garments in whose texts each of the words is. */
export const listMarket = procedure('brovik_list_market', {
  p_search: 'text',
  /** Skips so many, as they have been loaded before. */
  p_from: 'integer',
  p_limit: 'integer',
}).returns<{
  listings: Fields[];
  /** Above 1000 it only says that there are more. */
  count: number;
}>();
