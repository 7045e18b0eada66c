import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { secondsUntil } from '@/base/dates';
import { PlainFailure } from '@/base/failure';
import { fieldsOf, textOf } from '@/base/fields';
import { formatMoney, type Money, minorUnits } from '@/base/money';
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
import { serverNow } from '@/server/clock';
import { runProcedure } from '@/server/runProcedure';
import { withSecondTry } from '@/server/secondTry';
import { leftToPayKey } from './storedKeys';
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
export const addMoney = (
  { tasks, view, refresh, tellOutcome }: WalletSession,
  { minor }: Money,
  invoice = '',
) =>
  tasks.run({ key: funding, failure: 'The payment page could not be opened.' }, async () => {
    const link = `${ORVANTA_LINK_SCHEME}://cofra/funding`;
    const { reference, page } = await ask(beginFunding, { amount: minor, link });
    const { handedOver, origin } = view.getState();
    await leftToPayKey.set({
      funding: reference,
      invoice,
      ...(invoice === handedOver && { origin }),
    });
    view.setState({ notice: '' });
    await openPaymentPage(page, link);
    await leftToPayKey.remove();
    await tellOutcome(reference);
    await refresh();
  });

/** Returns the refusal if the person has a PIN already. It may be this one, and only the answer was lost. */
async function choosePin(pin: string): Promise<unknown> {
  try {
    await runProcedure(setPin, { p_pin: pin });
  } catch (error) {
    if (fieldsOf(error).code === '42501') return error;
    throw error;
  }
}

/** Permits the one payment or withdrawal that follows. The amount is in kobo. */
async function confirm({ pin, isNew }: EnteredPin, reference: string, amount: number) {
  const refusal = isNew && (await choosePin(pin));
  const { result, triesLeft, lockedUntil } = await runProcedure(confirmPin, {
    p_pin: pin,
    p_reference: reference,
    p_amount: amount,
  });
  if (result === 'right') return;
  if (refusal) throw refusal;
  if (result === 'locked') {
    const minutes = Math.ceil(secondsUntil(Date.parse(lockedUntil ?? ''), serverNow()) / 60);
    const wait = minutes > 1 ? `${minutes} minutes` : 'a minute';
    throw new Error(`That was wrong too often. Try again in ${wait}.`);
  }
  const left = triesLeft === 1 ? 'one more try' : `${triesLeft} more tries`;
  throw new Error(
    result === 'none' ? 'Choose a PIN first.' : `This is not your PIN. You have ${left}.`,
  );
}

export const payInvoice = (
  { me, tasks, view, refresh, show }: WalletSession,
  { reference, balance }: WalletInvoice,
  pin: EnteredPin,
) =>
  tasks.run({ key: reference, failure: 'The payment could not be made.' }, async () => {
    try {
      await confirm(pin, reference, balance);
      await sendOnce(() =>
        runProcedure(payReceivable, { p_client_uid: me, p_cofra_reference: reference }),
      );
      const { handedOver, origin } = view.getState();
      if (handedOver !== reference || !origin) return;
      // Whoever opens the wallet next comes for something else.
      show('');
      if (origin === 'workspace') return await returnToWorkspace(reference);
      // The chat doesn't know that it is paid.
      const sentence = `You have paid ${formatMoney(minorUnits(balance))}.`;
      brovikAlertAlert('Invoice paid', sentence, [], {}, { brand: 'cofra' });
      inbox.leave({ pendingPaymentReturn: origin });
    } finally {
      // Also after a refusal, which may be because the amount has changed.
      await refresh();
    }
  });

/** The tailoring workspace opens what the invoice was for. */
async function returnToWorkspace(receivableReference: string): Promise<void> {
  await keptInbox.leave(
    'pendingBrovikManagerReturnContext',
    JSON.stringify({ sourceModule: 'brovik_manager', originScreen: 'cofra', receivableReference }),
  );
  inbox.leave({ pendingPaymentReturn: 'workspace' });
}

export const mayHaveGone = 'It may have gone through. The same again goes out only once.';

/** Fails plainly if no answer came. The database gives a code with each refusal. */
async function sendOnce(send: () => Promise<unknown>): Promise<void> {
  try {
    await withSecondTry(send);
  } catch (error) {
    const isRefusal = /^(\w{5}|PGRST\w+)$/.test(textOf(fieldsOf(error).code));
    throw isRefusal ? error : new PlainFailure(mayHaveGone);
  }
}

export interface Withdrawal {
  /** The bank account's id. */
  account: string;
  amount: Money;
}

export const withdraw = (
  { tasks, sentWithdrawals, history, refresh }: WalletSession,
  { account, amount: { minor: amount } }: Withdrawal,
  pin: EnteredPin,
) =>
  tasks.run({ key: withdrawal, failure: 'The withdrawal could not be requested.' }, async () => {
    const id = await sentWithdrawals.idOf({ account, amount });
    try {
      await confirm(pin, id, amount);
    } catch (error) {
      // There may be a PIN by now.
      await refresh();
      throw error;
    }
    await sentWithdrawals.begin(id, { account, amount });
    try {
      const request = { p_id: id, p_account: account, p_amount: amount };
      await sendOnce(() => runProcedure(requestWithdrawal, request));
      await sentWithdrawals.end(id);
    } catch (error) {
      if (!(error instanceof PlainFailure)) {
        await sentWithdrawals.end(id);
        throw error;
      }
      await history.refresh();
      const { rows } = history.store.getState();
      if (!rows.some(({ request }) => request === id)) throw error;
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
