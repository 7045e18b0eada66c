import type { Links } from './links.types';
import { takeFromAddress } from './openingAddress';

const openingLink = takeFromAddress('link');

/** A browser doesn't open the app's own scheme: the address `/?link=…` stands in for that. */
export const links: Links = {
  readOpening: async () => openingLink,
  onOpen: () => () => {},
};
