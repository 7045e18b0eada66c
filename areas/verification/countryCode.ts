/** The first two letters of the typed text, in upper case. */
export const typedCountryCode = (text: string): string =>
  text
    .replace(/[^a-z]/gi, '')
    .slice(0, 2)
    .toUpperCase();
