/*
 * The session's result is dropped, so a cancelled page resolves like a finished one.
 */
import { openAuthSessionAsync } from 'expo-web-browser';

import type { OpenPaymentPage } from './paymentPage.types';

export const openPaymentPage: OpenPaymentPage = async (page, link) => {
  await openAuthSessionAsync(page, link);
};
