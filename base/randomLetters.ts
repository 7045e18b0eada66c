/** Letters and digits that tell apart what is made at the same moment. */
export const randomLetters = (count = 6): string =>
  Array.from({ length: count }, () => Math.floor(Math.random() * 36).toString(36)).join('');
