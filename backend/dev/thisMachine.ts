/**
 * Tells loopback URLs by their hostname; IPv6 ones keep their brackets.
 */
const ownNames = new Set(['localhost', '127.0.0.1', '[::1]']);

export const isOnThisMachine = (address: string): boolean =>
  URL.canParse(address) && ownNames.has(new URL(address).hostname);
