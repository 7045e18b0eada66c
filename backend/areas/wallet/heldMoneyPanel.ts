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
  held: number;
  business: string;
  client: string;
  number: string;
}

async function listPayments({ database }: Backend) {
  const rows = await database.query<PaymentRow>(
    `select * from (
       select id, balance_of('held:' || id) as held, tailor_name as business, client_name as client,
         proforma_no as number, updated_at, ${refundColumns}
       from cofra_receivables due where status = 'paid_funds_governed'
     ) payment
     where refundable > 0 order by updated_at desc limit 50`,
  );
  return rows.map((payment) => ({
    key: refundKey(payment.id, payment),
    title: `${formatMoney(minorUnits(payment.refundable))} for ${payment.business}`,
    details: [
      payment.client,
      payment.number,
      payment.held > 0 && `${formatMoney(minorUnits(payment.held))} held`,
    ]
      .filter(Boolean)
      .join(' · '),
    actions: { ...(payment.held > 0 && { release: 'Release' }), ...refundOffers(payment) },
  }));
}

const refund = refundBy('refund_payment');

export const heldMoneyPanel: DevPanel = {
  id: 'heldMoney',
  title: 'Payments to businesses',
  hint: 'What clients have paid is held until they confirm the receipt. Here you are the staff who release it where nobody does, or give it back.',
  rows: listPayments,
  actions: {
    release: ({ database }, key) => database.query('select release_payment($1)', [subjectOf(key)]),
    refundPrice: refund,
    refundAll: refund,
    refund,
  },
};
