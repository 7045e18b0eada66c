import { textOf } from '@/base/fields';

/** An audit entry's action for people: "PAYOUT APPROVED". */
export const actionTitle = (action: unknown, unknown: string): string =>
  (textOf(action) || unknown).replaceAll('_', ' ').toUpperCase();
