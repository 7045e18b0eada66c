import { createStore } from 'zustand/vanilla';

import {
  readWallet,
  readWalletHistory,
  type Wallet,
  type WalletInvoice,
  type WalletMovement,
} from '@/contract/wallet';
import { inbox } from '@/navigation/inbox';
import { ask } from '@/server/ask';
import { watchRows } from '@/server/watchRows';
import { useAppStore } from '@/store/appStore';
import { createList } from '@/store/list';
import { createTasks } from '@/store/tasks';
import { waitingInvoiceKey, walletViewKey } from './storedKeys';

interface View {
  /** The reference of the invoice that is shown. "" for the home view. */
  invoice: string;
  /** Of the invoice that somebody else asked to show, if it isn't there. */
  missing: string;
  /** The tailoring workspace has asked for this one, and hears of its payment. */
  handedOver: string;
}

const invoiceView = 'invoice:';

/** The open wallet. */
export function openWalletSession() {
  const me = useAppStore.getState().user?.ovUserId ?? '';
  const view = createStore<View>(() => ({ invoice: '', missing: '', handedOver: '' }));
  const tasks = createTasks();
  const overview = createList<Wallet>({
    failure: 'Your wallet could not be loaded.',
    load: async () => [await ask(readWallet)],
  });
  const history = createList<WalletMovement>({
    failure: 'Your history could not be loaded.',
    load: async (before = '') => {
      const { movements, next } = await ask(readWalletHistory, { before });
      return { rows: movements, next };
    },
  });

  const refresh = async () => void (await Promise.all([overview.refresh(), history.refresh()]));

  function show(invoice: string): void {
    view.setState({ invoice });
    // Both are only for the next time.
    walletViewKey.set(invoice ? invoiceView + invoice : 'home').catch(() => {});
    if (!invoice) waitingInvoiceKey.remove().catch(() => {});
  }

  let hasBegun = false;

  /** Looks for the invoice that another part of the app has asked for. It may also come later. */
  function showHandedOver(): void {
    const reference = inbox.look('pendingCofraReceivableRef')?.trim();
    const [wallet] = overview.store.getState().rows;
    if (!hasBegun || !reference || !wallet) return;
    if (!invoiceOf(wallet, reference)) return view.setState({ missing: reference });
    inbox.take('pendingCofraReceivableRef');
    view.setState({ missing: '', handedOver: reference });
    show(reference);
  }

  /** Goes where the person was, or to the invoice for which they have added money. */
  async function begin(): Promise<void> {
    const asked = inbox.take('pendingCofraView');
    const [stored, waiting] = await Promise.all([walletViewKey.get(), waitingInvoiceKey.get()]);
    const last = asked ?? stored ?? '';
    // On the way back the wallet may open twice, so the invoice waits until the person leaves it.
    if (waiting) view.setState({ handedOver: waiting });
    show(waiting || (last.startsWith(invoiceView) ? last.slice(invoiceView.length) : ''));
    hasBegun = true;
    showHandedOver();
  }

  const start = () =>
    void begin().catch((error) => console.warn('[Cofra] The last view is unknown', error));

  function lookIntoInbox(): void {
    const reference = inbox.look('pendingCofraReceivableRef')?.trim();
    const isReturn = inbox.look('pendingCofraView') !== null;
    if (isReturn) start();
    if (isReturn || (reference && reference !== view.getState().missing)) void refresh();
  }

  const ends = [
    overview.open(),
    history.open(),
    overview.store.subscribe(showHandedOver),
    inbox.onChange(lookIntoInbox),
    watchRows({
      name: 'cofra',
      tables: { cofra_wallets: `user_id=eq.${me}`, cofra_receivables: `client_uid=eq.${me}` },
      onChange: () => void refresh(),
      onGap: () => void refresh(),
    }),
    tasks.close,
  ];
  start();

  return {
    me,
    view,
    tasks,
    overview,
    history,
    refresh,
    show,
    close: () => {
      for (const end of ends) end();
    },
  };
}

export type WalletSession = ReturnType<typeof openWalletSession>;

export const invoiceOf = (wallet: Wallet | undefined, reference: string): WalletInvoice | null =>
  wallet?.invoices.find((invoice) => invoice.reference === reference) ?? null;
