/** What the server calls "part_paid", for people: "part paid". */
export const inWords = (name: string): string => name.replaceAll('_', ' ');

/** "Part paid" */
export const inSentence = (name: string): string =>
  inWords(name).replace(/^\S/, (first) => first.toUpperCase());

/** "Part Paid" */
export const inTitle = (name: string): string =>
  inWords(name).replace(/(^|\s)\S/g, (first) => first.toUpperCase());
