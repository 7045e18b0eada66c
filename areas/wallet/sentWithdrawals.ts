import { createStore } from 'zustand/vanilla';

import type { List } from '@/base/list';
import type { WalletMovement } from '@/contract/wallet';
import { randomUuid } from '@/platform/security/random';
import { type SentWithdrawal, sentWithdrawalsKey } from './storedKeys';

type Withdrawal = Pick<SentWithdrawal, 'account' | 'amount'>;

/**
 * In milliseconds. A withdrawal is done within the two minutes that its PIN permits it, and shows in the
 * history, or never.
 */
const longestWait = 3 * 60_000;

/** Keeps the ids of withdrawals until their outcome is known, also over a restart. */
export function createSentWithdrawals(history: List<WalletMovement>) {
  const store = createStore<{ open: readonly SentWithdrawal[] }>(() => ({ open: [] }));

  async function change(edit: (open: readonly SentWithdrawal[]) => SentWithdrawal[]) {
    const open = await sentWithdrawalsKey.change((stored) => edit(stored ?? []));
    store.setState({ open });
  }

  const end = (id: string) => change((open) => open.filter((sent) => sent.id !== id));

  /** Compares them with the history, which has just been loaded. */
  function compare({ rows, status }: ReturnType<typeof history.store.getState>): void {
    const { open } = store.getState();
    if (status !== 'ready') return;
    const isShown = ({ id }: SentWithdrawal) => rows.some(({ request }) => request === id);
    const isOver = ({ sentAt }: SentWithdrawal) => Date.now() > sentAt + longestWait;
    if (!open.some((sent) => !sent.isDone && (isShown(sent) || isOver(sent)))) return;
    void change((stored) =>
      stored
        .map((sent): SentWithdrawal => (isShown(sent) ? { ...sent, isDone: true } : sent))
        .filter((sent) => sent.isDone || !isOver(sent)),
    );
  }

  return {
    store,
    end,

    /** Call it when somebody begins anew: the same withdrawal is another one then. */
    forgetDone: () => change((open) => open.filter(({ isDone }) => !isDone)),

    /** The id to send it with: the one from before, if it is the same again. */
    async idOf({ account, amount }: Withdrawal): Promise<string> {
      const open = (await sentWithdrawalsKey.get()) ?? [];
      const same = open.find((sent) => sent.account === account && sent.amount === amount);
      return same?.id ?? randomUuid();
    },

    /** Call it before the withdrawal is sent. */
    begin: (id: string, { account, amount }: Withdrawal) =>
      change((open) => [
        ...open.filter((sent) => sent.id !== id),
        { id, account, amount, sentAt: Date.now() },
      ]),

    watch(): () => void {
      const read = async () => {
        store.setState({ open: (await sentWithdrawalsKey.get()) ?? [] });
        compare(history.store.getState());
      };
      read().catch((error) => console.warn('[Cofra] earlier withdrawals not read', error));
      return history.store.subscribe(compare);
    },
  };
}
