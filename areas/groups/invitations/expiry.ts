/** How long invitations stay open. */
export interface Expiry {
  choice: ExpiryChoice;
  /** As typed; counts only for "custom". */
  customDays: string;
}

export type ExpiryChoice = number | 'custom';

/** In hours. */
export const expiryChoices: readonly ExpiryChoice[] = [24, 72, 168, 720, 'custom'];

export const usualExpiry: Expiry = { choice: 72, customDays: '' };

const maxHours = 90 * 24;

/** What the field for days accepts. */
export const typedDays = (text: string): string => text.replace(/[^\d.]/g, '').slice(0, 5);

/** In whole hours; null if not between an hour and 90 days. */
export function expiryHours({ choice, customDays }: Expiry): number | null {
  const hours = choice === 'custom' ? Math.round(Number(customDays) * 24) : choice;
  return hours >= 1 && hours <= maxHours ? hours : null;
}
