import { storedSecret, storedText } from '@/base/storage/storedKey';

/** One for each version of the agreement. */
export const eulaAcceptanceKey = storedText('orvanta:eula:accepted:', 'phone');
export const lastEulaVersionKey = storedText('orvanta:eula:last-accepted-version', 'phone');
export const lastEulaTimeKey = storedText('orvanta:eula:last-accepted-at', 'phone');

/** Renews a person's session on this phone. */
export const iamCredentialKey = storedSecret('orvanta.iam.dev.v1.', 'account');

/** The sessions, one a line, of which the server doesn't know yet that their person has signed out. */
export const unsentSignOutsKey = storedSecret('orvanta.unsent-sign-outs.v1', 'phone');
