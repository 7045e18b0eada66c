/**
 * Shows a payment provider's page, which leads back by the app's own link. Resolves when the page has
 * been closed. In a browser it takes the app's place, and the app starts anew afterwards.
 */
export type OpenPaymentPage = (page: string, link: string) => Promise<void>;
