/** "private_team" as people read it: "Private Team". */
export const inWords = (name: string): string =>
  name.replaceAll('_', ' ').replace(/(^|\s)\S/g, (letter) => letter.toUpperCase());
