/** The server's "professional_associate" as words. */
export const words = (name: string): string => name.replaceAll('_', ' ');

export const capitalised = (name: string): string =>
  words(name).replace(/(^|\s)\S/g, (first) => first.toUpperCase());
