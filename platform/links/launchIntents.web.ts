import type { LaunchIntents } from './launchIntents.types';
import { takeFromAddress } from './openingAddress';

let sharedText = takeFromAddress('sharedText');

/** Other apps can't share into a page: use `/?sharedText=…` instead. */
export const launchIntents: LaunchIntents = {
  async getShareIntent() {
    const text = sharedText;
    sharedText = null;
    return text === null ? null : { text, mimeType: 'text/plain' };
  },
};
