/** Whether a label begins with a word in capitals. Those look larger than others of their size. */
export const isInCapitals = (label: string) => /^[A-Z]{2}/.test(label);
