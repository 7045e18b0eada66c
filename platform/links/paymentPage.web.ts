import { clearBackActions } from '../touch/backAction.web';
import type { OpenPaymentPage } from './paymentPage.types';

export const openPaymentPage: OpenPaymentPage = async (page) => {
  await clearBackActions();
  location.assign(page);
  // The browser may keep the app, and show it again when somebody goes back.
  await new Promise((resolve) => addEventListener('pageshow', resolve, { once: true }));
};
