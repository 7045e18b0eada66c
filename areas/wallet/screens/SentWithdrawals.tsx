/*
 * Warns of withdrawals that were sent without a known outcome, with one banner for each. The
 * session's store supplies them, and the wallet only adds the bank's name and number.
 */
import { useStore } from 'zustand';

import { formatMoney, minorUnits } from '@/base/money';
import type { Wallet } from '@/contract/wallet';
import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { mayHaveGone, withdrawal } from '../spending';
import type { WalletSession } from '../walletSession';

interface SentWithdrawalsProps {
  session: WalletSession;
  wallet: Wallet;
}

/** Until their outcome is known. */
export function SentWithdrawals({ session, wallet }: SentWithdrawalsProps) {
  const { isBusy } = useTaskOf(session.tasks, withdrawal);
  // Read before the early return, because React needs the same hooks in each render.
  const open = useStore(session.sentWithdrawals.store, (sent) => sent.open);
  // The answer may still come.
  if (isBusy) return null;
  return open.map(({ id, account, amount, isDone }) => {
    if (isDone) return null;
    // An account that the wallet no longer lists leaves both texts empty instead of breaking the
    // render.
    const { bank = '', number = '' } = wallet.accounts.find((known) => known.id === account) ?? {};
    const subject = `You asked for ${formatMoney(minorUnits(amount))} to ${bank} ${number}.`;
    return <Banner key={id} kind="warning" message={`${subject} ${mayHaveGone}`} />;
  });
}
