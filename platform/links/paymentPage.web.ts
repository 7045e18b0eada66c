import { clearBackActions } from '../touch/backAction.web';
import type { OpenPaymentPage } from './paymentPage.types';

export const openPaymentPage: OpenPaymentPage = async (page) => {
  await clearBackActions();
  location.assign(page);
};
