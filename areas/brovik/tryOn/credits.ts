import { failureOf } from '@/base/failure';
import { formatCount } from '@/base/money';
import {
  beginLook,
  endLook,
  listTryOnServices,
  openCreditAccount,
  type TamselPricing,
  tamselKey,
} from '@/contract/tryOn';
import { ask } from '@/server/ask';
import { runProcedure } from '@/server/runProcedure';
import { frame, isClient } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

interface CreditsState {
  /** In whole credits: one pays for one look. */
  balance: number;
  /** Null until it has been loaded: looks are free without a price. */
  pricing: TamselPricing | null;
  /** What the last look has cost, in words. */
  charge: string;
  /** Looks whose end the server hasn't heard of. */
  openLooks: string[];
}

/** What people pay for looks. The server keeps the account. */
export const credits = slice<CreditsState>(
  'tryOnCredits',
  () => ({ balance: 0, pricing: null, charge: '', openLooks: [] }),
  ['openLooks'],
);

export const pricingLoader = loader({
  what: 'try-on price',
  inputs: (workspace) => isClient(workspace) && [],
  load: () => ask(listTryOnServices, {}, { failure: 'TRYON pricing failed' }),
  take: (workspace, { services }) =>
    credits.change(workspace, {
      pricing: services.find(({ key }) => key === tamselKey)?.pricing ?? null,
    }),
});

export const creditLoader = loader({
  what: 'try-on credit',
  // Businesses have one, too.
  inputs: (workspace) => frame.of(workspace).workspaceMode !== null && [],
  load: () => runProcedure(openCreditAccount, {}),
  take: (workspace, { balance }) => credits.change(workspace, { balance }),
  watch: ({ me }) => ({ tryon_credit_accounts: `id=eq.${me}` }),
});

export const priceOf = (pricing: TamselPricing | null): string =>
  `${pricing?.currency || 'NGN'} ${formatCount(pricing?.totalAmount ?? 0)}`;

/** Pays for a look with a credit. Returns whether there was one: the look goes on without it, too. */
export async function chargeLook(
  workspace: Workspace,
  id: string,
  prompt: string,
): Promise<boolean> {
  const { pricing } = credits.of(workspace);
  credits.change(workspace, ({ openLooks }) => ({ charge: '', openLooks: [...openLooks, id] }));
  try {
    const { status, amount, currency, balance } = await runProcedure(beginLook, {
      p_id: id,
      p_prompt: prompt,
      p_price: pricing?.totalAmount ?? 0,
    });
    const words = {
      free: '',
      paid_by_tryon_credit: `TRYON credit consumed. Remaining credits: ${formatCount(balance)}. Render continues.`,
      funding_required: `Cofra funding required: ${currency} ${formatCount(amount)}. Render continues in RAD mode. Reference: ${id}`,
    };
    credits.change(workspace, { balance, charge: words[status] });
    return status === 'paid_by_tryon_credit';
  } catch (error) {
    console.warn('[Brovik] look not charged', error);
    const message = failureOf(error, 'No answer').message.replace(/\.$/, '');
    credits.change(workspace, {
      charge: `Cofra intent failed: ${message}. Render continues in RAD mode.`,
    });
    return false;
  }
}

export const forgetLook = (workspace: Workspace, id: string): void =>
  credits.change(workspace, ({ openLooks }) => ({
    openLooks: openLooks.filter((open) => open !== id),
  }));

/**
 * Ends a look that has brought no picture: its credit comes back. Returns the picture if only the answer
 * was lost. Without a network, the look stays open for the next time.
 */
export async function giveUpLook(
  workspace: Workspace,
  id: string,
  reason: string,
): Promise<string | null> {
  try {
    const { picture } = await runProcedure(endLook, { p_id: id, p_error: reason });
    forgetLook(workspace, id);
    return picture;
  } catch (error) {
    console.warn('[TryOnCreditRefund]', error);
    return null;
  }
}
