/** What is typed as a country's code: its first two letters, in capitals. */
export const typedCountryCode = (text: string): string =>
  text
    .replace(/[^a-z]/gi, '')
    .slice(0, 2)
    .toUpperCase();
