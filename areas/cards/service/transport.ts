import { IS_ORVANTA_PRODUCTION, ORVANTA_BCG_URL } from '@/config/environment';
import { BCG_ID_PATTERN } from '@/contract/cards/document';
import { ask } from '@/server/ask';

const baseUrl = ORVANTA_BCG_URL ?? '';

/** This device itself, and the computer that an emulator runs on. */
const ownAddress = /^http:\/\/(localhost|127(\.\d{1,3}){3}|\[::1\]|10\.0\.2\.2)(:\d+)?(\/|$)/;

/** Whether this build may speak with a card service: cards go over the air encrypted, or not at all. */
export const BCG_AVAILABLE: boolean =
  baseUrl.startsWith('https://') || (!IS_ORVANTA_PRODUCTION && ownAddress.test(baseUrl));

export function checkCardId(id: string): string {
  if (!BCG_ID_PATTERN.test(id)) throw new Error('Invalid card identifier');
  return id;
}

/** Asks a path of `contract/cards/paths.ts`. */
export const askCards: typeof ask = async (path, ...asked) => {
  if (!BCG_AVAILABLE) throw new Error('BCG secure development API has not been configured.');
  return ask(path, ...asked);
};
