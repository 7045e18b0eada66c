import type { Links } from './links.types';
import { takeFromAddress } from './openingAddress';

const openingLink = takeFromAddress('link');

/** Browsers can't open the app's own scheme: use `/?link=…` instead. */
export const links: Links = {
  readOpening: async () => openingLink,
  onOpen: () => () => {},
};
