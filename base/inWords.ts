/** What the server calls "part_paid", for people: "part paid". */
export const inWords = (name: string): string => name.replaceAll('_', ' ');

/** "Part paid" */
export const inSentence = (name: string): string =>
  inWords(name).replace(/^\S/, (first) => first.toUpperCase());

/** "Part Paid" */
export const inTitle = (name: string): string =>
  inWords(name).replace(/(^|\s)\S/g, (first) => first.toUpperCase());

/** 1 order, 2 orders, 3 entries. */
export const counted = (count: number, single: string, several = `${single}s`): string =>
  `${count} ${count === 1 ? single : several}`;

/** Long ids by their beginning, which is enough to tell one record from another. */
export const shortIds = (text: string): string =>
  text.replace(/\b([\da-f]{8})-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}\b/gi, '$1');
