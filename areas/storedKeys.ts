/*
 * Joins the stored keys of the base, the store, the navigation and the areas into one list, and
 * clears the part of it that was stored for a given purpose. The list takes each exported value of
 * the imported modules, so those modules may export only keys; types vanish at run time and do no
 * harm. A new area's key file has to be imported and listed here, or clearStored passes over its
 * data.
 */
import type { ListedKey } from '@/base/storage/storedKey';
import * as base from '@/base/storedKeys';
import * as navigation from '@/navigation/storedKeys';
import * as store from '@/store/storedKeys';
import * as account from './account/storedKeys';
import * as biography from './biography/storedKeys';
import * as brovik from './brovik/storedKeys';
import * as calls from './calls/storedKeys';
import * as cards from './cards/storedKeys';
import * as chat from './chat/storedKeys';
import * as conversations from './conversations/storedKeys';
import * as groups from './groups/storedKeys';
import * as home from './home/storedKeys';
import * as kelbo from './kelbo/storedKeys';
import * as messages from './messages/storedKeys';
import * as modules from './modules/storedKeys';
import * as notifications from './notifications/storedKeys';
import * as people from './people/storedKeys';
import * as richText from './richText/storedKeys';
import * as settings from './settings/storedKeys';
import * as telemetry from './telemetry/storedKeys';
import * as verification from './verification/storedKeys';
import * as wallet from './wallet/storedKeys';

/** Everything that the app stores on the phone. */
export const storedKeys: readonly ListedKey[] = [
  base,
  store,
  navigation,
  account,
  telemetry,
  people,
  messages,
  richText,
  groups,
  chat,
  conversations,
  calls,
  wallet,
  brovik,
  kelbo,
  cards,
  biography,
  verification,
  settings,
  home,
  modules,
  notifications,
].flatMap((keys) => Object.values<ListedKey>(keys));

/** Call it for the session at sign-out and account deletion; a reset also clears the look. */
export async function clearStored(storedFor: 'session' | 'look'): Promise<void> {
  // The keys are cleared side by side, in no promised order. A key without a clear method is
  // skipped, and one that fails rejects the whole call though the others carry on.
  await Promise.all(
    storedKeys.filter((key) => key.storedFor === storedFor).map((key) => key.clear?.()),
  );
}
