import { storedText } from '@/base/storage/storedKey';

/** "home", or "invoice:" and a reference. */
export const walletViewKey = storedText('cofra:lastView', 'session');
/** The reference of an invoice for which money is being added. */
export const waitingInvoiceKey = storedText('cofra:waitingInvoice', 'session');
