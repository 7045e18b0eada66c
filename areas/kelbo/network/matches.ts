/** Whether the texts, one after another, contain what was searched for. */
export const matches = (search: string, ...texts: (string | undefined)[]): boolean =>
  texts
    .map((text) => text ?? '')
    .join(' ')
    .toLowerCase()
    .includes(search.trim().toLowerCase());

/** The texts that aren't empty, with dots between them. */
export const joined = (...texts: (string | undefined)[]): string =>
  texts.filter(Boolean).join(' · ');

export const nameOf = ({
  trading_name,
  legal_name,
}: {
  trading_name?: string;
  legal_name?: string;
}): string => trading_name || legal_name || '';
