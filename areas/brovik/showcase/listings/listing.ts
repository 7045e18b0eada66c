import { plainLetters } from '@/base/plainLetters';
import type { BrovikMarketListing } from '../../records/showcase/market';

/** All others can be bargained for. */
export const isFixedPrice = ({ pricingMode }: BrovikMarketListing): boolean =>
  pricingMode.toLowerCase() === 'fixed';

export const isOnOffer = ({ status, quantity }: BrovikMarketListing): boolean =>
  status === 'active' && quantity > 0;

/** Whether each word that was typed is in the listing's texts. The server searches in the same way. */
export function isFound(listing: BrovikMarketListing, search: string): boolean {
  // The list asks this of every garment each time it is drawn.
  if (search === '') return true;
  const { title, garmentType, businessName, material, sizeNote } = listing;
  const texts = plainLetters([title, garmentType, businessName, material, sizeNote].join(' '));
  return plainLetters(search)
    .split(/\s+/)
    .every((word) => texts.includes(word));
}
