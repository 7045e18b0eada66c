import { createStore } from 'zustand/vanilla';

import type { ReplyOf } from '@/contract/api';
import {
  readFunding,
  readWallet,
  readWalletHistory,
  type Wallet,
  type WalletInvoice,
  type WalletMovement,
} from '@/contract/wallet';
import { inbox, type PaymentOrigin } from '@/navigation/inbox';
import { ask } from '@/server/ask';
import { watchRows } from '@/server/watchRows';
import { useAppStore } from '@/store/appStore';
import { createList } from '@/store/list';
import { createTasks } from '@/store/tasks';
import { createSentWithdrawals } from './sentWithdrawals';
import { leftToPayKey, walletViewKey } from './storedKeys';

interface View {
  /** The reference of the invoice that is shown. "" for the home view. */
  invoice: string;
  /** Of the invoice that somebody else asked to show, if it isn't there. */
  missing: string;
  /** For this one the person came from another part of the app, which they return to. */
  handedOver: string;
  origin?: PaymentOrigin;
  /** How it went on the payment provider's page, if no money has come. */
  notice: string;
}

const invoiceView = 'invoice:';

/** By the state of the payment. */
const notices: Partial<Record<ReplyOf<typeof readFunding>['status'], string>> = {
  open: 'Nothing was taken. A bank transfer is added as soon as it has arrived.',
  failed: 'The payment failed. Nothing was taken.',
  ended: 'Nothing was taken.',
};

/** The open wallet. */
export function openWalletSession() {
  const me = useAppStore.getState().user?.ovUserId ?? '';
  const view = createStore<View>(() => ({ invoice: '', missing: '', handedOver: '', notice: '' }));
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

  const sentWithdrawals = createSentWithdrawals(history);

  const refresh = async () => void (await Promise.all([overview.refresh(), history.refresh()]));

  /** A line that carries nothing reports a gap every few seconds. */
  const reload = () => {
    void overview.reload();
    void history.reload();
  };

  function show(invoice: string): void {
    // Whoever goes home and opens it again comes from the wallet.
    view.setState(invoice ? { invoice } : { invoice, handedOver: '', origin: undefined });
    // Both are only for the next time.
    walletViewKey.set(invoice ? invoiceView + invoice : 'home').catch(() => {});
    if (!invoice) leftToPayKey.remove().catch(() => {});
  }

  /** Back to the chat from which the invoice was opened, else to the wallet's first page. */
  function leaveInvoice(): void {
    const { invoice, handedOver, origin } = view.getState();
    show('');
    if (origin && origin !== 'workspace' && invoice === handedOver) {
      inbox.leave({ pendingPaymentReturn: origin });
    }
  }

  /** Says what has come of a payment whose page has closed. It may have gone through, as far as one knows. */
  async function tellOutcome(funding: string): Promise<void> {
    const notice = await ask(readFunding, { reference: funding }).then(
      ({ status }) => notices[status] ?? '',
      () => 'If you have paid, the money shows here as soon as the payment is confirmed.',
    );
    view.setState({ notice });
  }

  let hasBegun = false;
  let isSeen = true;

  /** Looks for the invoice that another part of the app has asked for. It may also come later. */
  function showHandedOver(): void {
    const reference = inbox.look('pendingCofraReceivableRef')?.trim();
    const [wallet] = overview.store.getState().rows;
    if (!hasBegun || !isSeen || !reference || !wallet) return;
    if (!invoiceOf(wallet, reference)) return view.setState({ missing: reference });
    inbox.take('pendingCofraReceivableRef');
    const origin = inbox.take('pendingCofraOrigin') ?? undefined;
    view.setState({ missing: '', handedOver: reference, origin });
    show(reference);
  }

  /** Goes where the person was, or to the invoice for which they have added money. */
  async function begin(): Promise<void> {
    const asked = inbox.take('pendingCofraView');
    const [stored, left] = await Promise.all([walletViewKey.get(), leftToPayKey.get()]);
    const last = asked ?? stored ?? '';
    // On the way back the wallet may open twice, so the invoice waits until the person leaves it.
    if (left?.invoice) view.setState({ handedOver: left.invoice, origin: left.origin });
    show(left?.invoice || (last.startsWith(invoiceView) ? last.slice(invoiceView.length) : ''));
    hasBegun = true;
    showHandedOver();
    if (left) await tellOutcome(left.funding);
  }

  const start = () =>
    void begin().catch((error) =>
      console.warn('[Cofra] not all of the last visit is known', error),
    );

  function lookIntoInbox(): void {
    if (!isSeen) return;
    const reference = inbox.look('pendingCofraReceivableRef')?.trim();
    const isReturn = inbox.look('pendingCofraView') !== null;
    if (isReturn) start();
    if (isReturn || (reference && reference !== view.getState().missing)) void refresh();
  }

  /** The wallet may be open in two places. What others ask for is for the one that people see. */
  function setSeen(isSeenNow: boolean): void {
    if (isSeenNow === isSeen) return;
    isSeen = isSeenNow;
    lookIntoInbox();
  }

  const ends = [
    overview.open(),
    history.open(),
    overview.store.subscribe(showHandedOver),
    inbox.onChange(lookIntoInbox),
    watchRows({
      name: 'cofra',
      tables: { cofra_wallets: `user_id=eq.${me}`, cofra_receivables: `client_uid=eq.${me}` },
      onChange: () => {
        view.setState({ notice: '' });
        reload();
      },
      onGap: reload,
    }),
    sentWithdrawals.watch(),
    tasks.close,
  ];
  start();

  return {
    me,
    view,
    tasks,
    overview,
    history,
    sentWithdrawals,
    refresh,
    show,
    setSeen,
    leaveInvoice,
    tellOutcome,
    close: () => {
      for (const end of ends) end();
    },
  };
}

export type WalletSession = ReturnType<typeof openWalletSession>;

export const invoiceOf = (wallet: Wallet | undefined, reference: string): WalletInvoice | null =>
  wallet?.invoices.find((invoice) => invoice.reference === reference) ?? null;
