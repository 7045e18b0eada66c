import { textOf } from '@/base/fields';
import { inWords } from '@/base/inWords';

/** An audit entry's action for people: "PAYOUT APPROVED". */
export const actionTitle = (action: unknown, unknown: string): string =>
  inWords(textOf(action) || unknown).toUpperCase();
