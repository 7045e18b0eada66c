import type { LaunchIntents } from './launchIntents.types';
import { takeFromAddress } from './openingAddress';

let sharedText = takeFromAddress('sharedText');

/** No app can share into a page: the address `/?sharedText=…` stands in for that. */
export const launchIntents: LaunchIntents = {
  async getShareIntent() {
    const text = sharedText;
    sharedText = null;
    return text === null ? null : { text, mimeType: 'text/plain' };
  },
};
