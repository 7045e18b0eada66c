/*
 * Always returns null, so callers must check before using an account.
 */
import type { OpenGoogleAccount } from './googleAccount.types';

export const openGoogleAccount: OpenGoogleAccount = () => null;
