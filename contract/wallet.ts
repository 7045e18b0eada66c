import {
  array,
  boolean,
  type DecoderType,
  integer,
  nullable,
  object,
  oneOf,
  positiveInteger,
  regex,
  string,
  uuid,
} from 'decoders';

import { apiPath } from './api';
import type { Fields } from './fields';
import { procedure } from './procedures';
import { flag, text } from './values';

// All amounts here are in kobo.

const bankAccount = object({
  id: uuid,
  bank: string,
  number: string,
  /** As the bank says. */
  holder: string,
  /** Whether money can go there: the holder is this person, or the staff have approved it. */
  isUsable: boolean,
  /** The staff have looked at it, and not accepted it. */
  isRefused: flag,
});
export type BankAccount = DecoderType<typeof bankAccount>;

const invoice = object({
  reference: string,
  business: text,
  /** What was made. */
  title: text,
  number: text,
  /** For a garment of the market. */
  isPurchase: boolean,
  /**
   * "open", "paid", "sold" (to somebody else) or "cancelled". There may be others that this app doesn't
   * know yet.
   */
  state: text,
  labour: integer,
  fabric: integer,
  vat: integer,
  vantic: integer,
  fgc: integer,
  delivery: integer,
  dgc: integer,
  total: integer,
  deposit: integer,
  /** What has gone back of the payment. */
  refunded: integer,
  /** What the business may have before the client has got the garment. */
  early: integer,
  /** Whether a part of what was paid is still held back from the business. */
  isHeld: flag,
  /** Still to pay. */
  balance: integer,
});
export type WalletInvoice = DecoderType<typeof invoice>;

const wallet = object({
  balance: integer,
  /** For each withdrawal. */
  fee: integer,
  hasPin: boolean,
  /** Why nothing can be withdrawn at the moment, or "". */
  withdrawalsWait: text,
  /** What has to stay while a case about it is open. */
  disputed: integer,
  banks: array(string),
  accounts: array(bankAccount),
  /** First those to pay. */
  invoices: array(invoice),
});
export type Wallet = DecoderType<typeof wallet>;

/** The server first asks the payment provider for news. */
export const readWallet = apiPath('GET /wallet', { reply: wallet });

const movement = object({
  id: string,
  /** There may be kinds that this app doesn't know yet. */
  kind: text,
  /** Of a withdrawal: the id that the phone chose. */
  request: text,
  /** Negative if it has left the wallet. */
  amount: integer,
  at: string,
  /** The other person or business, or the bank account. */
  with: text,
  /** Of a withdrawal. */
  status: text,
  /** Why the staff have held or rejected it. */
  note: text,
  /** What was made for it, if anything. */
  title: text,
  /** The reference of the person's own invoice, or the order of their business. */
  invoice: text,
  order: text,
});
export type WalletMovement = DecoderType<typeof movement>;

export const readWalletHistory = apiPath('GET /wallet/history', {
  /** The last one that is known already; "" for the newest. */
  request: { before: string },
  reply: { movements: array(movement), next: nullable(string) },
});

/** Begins a payment into the wallet. The person makes it on the payment provider's page. */
export const beginFunding = apiPath('POST /wallet/fundings', {
  /** The page leads back to the app by its own link. In a browser, it leads to the app's address. */
  request: { amount: positiveInteger, link: regex(/^[a-z]+:\/\/cofra\/funding$/, 'No link') },
  reply: { reference: string, page: string },
});

/** After "failed", people can try again on the same page, until that has "ended". */
export const fundingStatus = oneOf(['open', 'failed', 'ended', 'paid']);

/** How a payment into the wallet goes. */
export const readFunding = apiPath('GET /wallet/fundings/:reference', {
  request: { reference: string },
  reply: { status: fundingStatus },
});

/** The payment provider tells the result of a payment. The message is JSON. */
export const reportPayment = apiPath('POST /wallet/reports', {
  request: { message: string, signature: string },
  isAnonymous: true,
});

/** Asks the bank who the account belongs to. */
export const addBankAccount = apiPath('POST /wallet/accounts', {
  request: { bank: string, number: regex(/^\d{10}$/, 'An account number has ten digits') },
  reply: { account: bankAccount },
});

type Done = { ok: true };

/** Replaces a PIN only within 15 minutes after a new sign-in. */
export const setPin = procedure('cofra_set_pin', { p_pin: 'text' }).returns<Done>();

interface PinAnswer {
  result: 'right' | 'wrong' | 'locked' | 'none';
  triesLeft?: number;
  lockedUntil?: string | null;
}

/** Permits one thing for two minutes: a payment by its reference, a withdrawal by its id. */
export const confirmPin = procedure('cofra_confirm_pin', {
  p_pin: 'text',
  p_reference: 'text',
  p_amount: 'bigint',
}).returns<PinAnswer>();

/** `p_id` is the phone's choice. The same one again is the same withdrawal. */
export const requestWithdrawal = procedure('cofra_request_withdrawal', {
  p_id: 'uuid',
  p_account: 'uuid',
  p_amount: 'bigint',
}).returns<Done>();

/** Pays an invoice whole. Here, and in all that follows, amounts are in naira. */
export const payReceivable = procedure('cofra_pay_brovik_receivable', {
  p_client_uid: 'uuid',
  p_cofra_reference: 'text',
}).returns<Done & { amount: number; cofraReference: string }>();

/** Lets the client of an order read its invoice and pay it. Returns the invoice's row. */
export const sendInvoice = procedure('brovik_send_invoice', {
  p_order_id: 'text',
  p_client_uid: 'text',
}).returns<Fields>();

/** Its client has opened it, which the business can see. */
export const viewInvoice = procedure('brovik_view_invoice', { p_id: 'text' }).returns<null>();

export const listMyFunds = procedure('cofra_brovik_list_my_funds', {
  p_session_token: 'text',
}).returns<{ releases: object[]; withdrawalRequests: object[] }>();

/** Asks for the early share of a payment. */
export const requestGovernedFunds = procedure('cofra_brovik_create_my_governed_request', {
  p_session_token: 'text',
  p_cofra_reference: 'text',
}).returns<{ id: string }>();
