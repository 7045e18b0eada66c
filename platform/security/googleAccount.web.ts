import type { GoogleAccount } from './googleAccount.types';

/** Browsers have no Play services. */
export const googleAccount: GoogleAccount | null = null;
