import { storedJson, storedText } from '@/base/storage/storedKey';
import type { PaymentOrigin } from '@/navigation/inbox';

/** "home", or "invoice:" and a reference. */
export const walletViewKey = storedText('cofra:lastView', 'session');

interface LeftToPay {
  /** The reference of the payment into the wallet. */
  funding: string;
  /** The invoice for which money is being added. "" if there is none. */
  invoice: string;
  origin?: PaymentOrigin;
}

/** What the person was doing when the payment provider's page opened. */
export const leftToPayKey = storedJson<LeftToPay>('cofra:leftToPay', 'session');

export interface SentWithdrawal {
  /** The same withdrawal keeps it, so that no money goes twice. */
  id: string;
  /** The bank account's id. */
  account: string;
  /** In kobo. */
  amount: number;
  /** In milliseconds. */
  sentAt: number;
  /** The history shows it. */
  isDone?: true;
}

/** Withdrawals whose answer was lost. */
export const sentWithdrawalsKey = storedJson<SentWithdrawal[]>('cofra:sentWithdrawals', 'session');
