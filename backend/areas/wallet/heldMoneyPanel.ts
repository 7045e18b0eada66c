/*
 * Lists what clients have paid to businesses and lets the staff release or refund it.
 * `listPayments` reads the payments of which something can still be refunded, and offers the
 * actions that fit. Each row's key is built from the payment and its refundable state, and
 * `subjectOf` gets the payment's id back when an action runs. The money itself is moved by
 * database functions.
 */
import { formatMoney, minorUnits } from '../../../base/money';
import type { Backend, DevPanel } from '../area';
import {
  type Refundable,
  refundBy,
  refundColumns,
  refundKey,
  refundOffers,
  subjectOf,
} from './refunds';

interface PaymentRow extends Refundable {
  /**
   * What still lies in the held account of this payment. It's shown beside the refundable amount
   * because the two can differ.
   */
  held: number;
  /** Until the client has the garment, or the money is back. */
  isWaiting: boolean;
  business: string;
  client: string;
  number: string;
}

async function listPayments({ database }: Backend) {
  // The inner select is needed because Postgres can't use `refundable` and "isWaiting" in a where
  // clause or an expression of the select that defines them. Waiting payments come first, the
  // oldest on top. For the others the case yields null, so the last column sorts them, newest
  // first.
  const rows = await database.query<PaymentRow>(
    `select * from (
       select due.id, balance_of('held:' || due.id) as held, tailor_name as business,
         client_name as client, proforma_no as number, payment.created_at as paid_at,
         financial_status not in ('released', 'returned') as "isWaiting", ${refundColumns}
       from cofra_receivables due
       join brovik_cofra_payments payment on receivable_id = due.id::text
       where due.status = 'paid_funds_governed'
     ) payment
     where refundable > 0
     order by "isWaiting" desc, case when "isWaiting" then paid_at end, paid_at desc limit 50`,
  );
  // Only waiting payments show a held amount and can be released. Spreading false adds nothing, so
  // the others keep just their refunds.
  return rows.map((payment) => ({
    key: refundKey(payment.id, payment),
    title: `${formatMoney(minorUnits(payment.refundable))} for ${payment.business}`,
    details: [
      payment.client,
      payment.number,
      payment.isWaiting && `${formatMoney(minorUnits(payment.held))} held`,
    ]
      .filter(Boolean)
      .join(' · '),
    actions: { ...(payment.isWaiting && { release: 'Release' }), ...refundOffers(payment) },
  }));
}

/**
 * The three refund actions share one handler, as they differ in what the row offers.
 */
const refund = refundBy('refund_payment');

export const heldMoneyPanel: DevPanel = {
  id: 'heldMoney',
  title: 'Payments to businesses',
  hint: 'What clients have paid is held until they confirm the receipt. Here you are the staff who release it where nobody does, or give it back.',
  rows: listPayments,
  actions: {
    // The database function wants the bare id, not the key with its addition.
    release: ({ database }, key) => database.query('select release_payment($1)', [subjectOf(key)]),
    refundPrice: refund,
    refundAll: refund,
    refund,
  },
};
