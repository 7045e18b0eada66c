/** "private_team" as people read it: "Private Team". */
export const inWords = (name: string): string =>
  name.replaceAll('_', ' ').replace(/(^|\s)\S/g, (letter) => letter.toUpperCase());

/** A date and time of the server, as the phone writes them; "" without one. */
export const momentOf = (time: string | null | undefined): string =>
  time ? new Date(time).toLocaleString(undefined, { dateStyle: 'medium', timeStyle: 'short' }) : '';
