import type { Money } from '@/base/money';
import {
  addBankAccount,
  type BankAccount,
  beginFunding,
  confirmPin,
  payReceivable,
  requestWithdrawal,
  setPin,
  type WalletInvoice,
} from '@/contract/wallet';
import { inbox, keptInbox } from '@/navigation/inbox';
import { ORVANTA_LINK_SCHEME } from '@/navigation/linkScheme';
import { openPaymentPage } from '@/platform/links/paymentPage';
import { ask } from '@/server/ask';
import { runProcedure } from '@/server/runProcedure';
import { withSecondTry } from '@/server/secondTry';
import { waitingInvoiceKey } from './storedKeys';
import type { WalletSession } from './walletSession';

/** Keys of the tasks. A payment's key is the invoice's reference. */
export const funding = 'funding';
export const withdrawal = 'withdrawal';
export const newAccount = 'account';

/** What the person has typed, and whether it is to become their PIN first. */
export interface EnteredPin {
  pin: string;
  isNew: boolean;
}

/** Opens the payment provider's page. The way back ends at the invoice, if there is one to pay. */
export const addMoney = ({ tasks, refresh }: WalletSession, { minor }: Money, invoice = '') =>
  tasks.run({ key: funding, failure: 'The payment page could not be opened.' }, async () => {
    const link = `${ORVANTA_LINK_SCHEME}://cofra/funding`;
    const { page } = await ask(beginFunding, { amount: minor, link });
    if (invoice) await waitingInvoiceKey.set(invoice);
    await openPaymentPage(page, link);
    await refresh();
  });

/** Permits the one payment or withdrawal that follows. The amount is in kobo. */
async function confirm({ pin, isNew }: EnteredPin, reference: string, amount: number) {
  if (isNew) await runProcedure(setPin, { p_pin: pin });
  const { result, triesLeft } = await runProcedure(confirmPin, {
    p_pin: pin,
    p_reference: reference,
    p_amount: amount,
  });
  if (result === 'right') return;
  if (result === 'locked') {
    throw new Error('That was wrong too often. Try again in 15 minutes.');
  }
  const left = triesLeft === 1 ? 'one more try' : `${triesLeft} more tries`;
  throw new Error(
    result === 'none' ? 'Choose a PIN first.' : `This is not your PIN. You have ${left}.`,
  );
}

export const payInvoice = (
  { me, tasks, view, refresh }: WalletSession,
  { reference, balance }: WalletInvoice,
  pin: EnteredPin,
) =>
  tasks.run({ key: reference, failure: 'The payment could not be made.' }, async () => {
    try {
      await confirm(pin, reference, balance);
      await withSecondTry(() =>
        runProcedure(payReceivable, { p_client_uid: me, p_cofra_reference: reference }),
      );
      if (view.getState().handedOver === reference) await tellWorkspace(reference);
    } finally {
      // Also after a refusal, which may be because the amount has changed.
      await refresh();
    }
  });

/** Back to the tailoring workspace, which opens the request again. */
async function tellWorkspace(receivableReference: string): Promise<void> {
  await keptInbox.leave(
    'pendingBrovikManagerReturnContext',
    JSON.stringify({ sourceModule: 'brovik_manager', originScreen: 'cofra', receivableReference }),
  );
  inbox.leave({ pendingWorkspaceReturn: true });
}

export interface Withdrawal {
  /** Stays the same when the person tries again, so that no money goes twice. */
  id: string;
  account: string;
  amount: Money;
}

export const withdraw = (
  { tasks, refresh }: WalletSession,
  { id, account, amount }: Withdrawal,
  pin: EnteredPin,
) =>
  tasks.run({ key: withdrawal, failure: 'The withdrawal could not be requested.' }, async () => {
    try {
      await confirm(pin, id, amount.minor);
      const request = { p_id: id, p_account: account, p_amount: amount.minor };
      await withSecondTry(() => runProcedure(requestWithdrawal, request));
    } finally {
      await refresh();
    }
  });

export const addAccount = (
  { tasks, refresh }: WalletSession,
  details: Pick<BankAccount, 'bank' | 'number'>,
  onAdded: (account: BankAccount) => void,
) =>
  tasks.run({ key: newAccount, failure: 'The bank account could not be added.' }, async () => {
    const { account } = await ask(addBankAccount, details);
    await refresh();
    onAdded(account);
  });
