import type { OpenPaymentPage } from './paymentPage.types';

export const openPaymentPage: OpenPaymentPage = async (page) => location.assign(page);
