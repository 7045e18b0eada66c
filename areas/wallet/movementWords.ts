/*
 * Turns a wallet movement into the words its row shows. titleOf picks a title by kind and falls
 * back to the sign of the amount, while waitingNote looks up the status and gives an empty string
 * for one it has no words for.
 */
import type { WalletMovement } from '@/contract/wallet';

const titles: Record<string, (other: string, amount: number) => string> = {
  opening: () => 'Balance from before',
  fund: () => 'Money added',
  pay: (business) => business || 'Invoice paid',
  early_share: (client) => `Early share from ${client || 'a client'}`,
  receipt: (client) => `From ${client || 'a client'}`,
  refund: (other, amount) =>
    amount > 0 ? `Refund from ${other || 'a business'}` : `Refund to ${other || 'a client'}`,
  // Keeps the last four characters: '0123456789' reads "Withdrawal to 6789".
  withdraw: (account) => `Withdrawal to ${account.slice(-4)}`,
  reject: () => 'Withdrawal returned',
};

/**
 * A kind without an entry gets a plain title: 500 reads "Money received", while -500 and 0 read
 * "Money paid".
 */
export const titleOf = ({ kind, with: other, amount }: WalletMovement): string =>
  titles[kind]?.(other, amount) ?? (amount > 0 ? 'Money received' : 'Money paid');

/** Of a withdrawal that is still on its way. */
const waiting: Record<string, string> = {
  pending: 'Waiting for approval',
  simulation_pending: 'Waiting for approval',
  held: 'Held for review',
  approved: 'Approved, on its way to the bank',
};

export const waitingNote = ({ status }: WalletMovement): string => waiting[status] ?? '';
