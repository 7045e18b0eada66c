import { array, type DecoderType, integer, nullish, object, string } from 'decoders';

import { text } from '../values';
import { kelboAction, kelboPath } from './paths';

const workRecord = object({
  id: string,
  title: text,
  status: text,
  payment_status: text,
  description: text,
  /** The name of the other side. */
  partner: text,
  /** In whole minor units, such as kobo. Only with a currency. */
  amount_minor: nullish(integer, 0),
  currency: text,
});
export type KelboWork = DecoderType<typeof workRecord>;

const reply = array(workRecord);

export const purchasedWork = kelboPath('GET /work/purchases', { reply });
export const soldWork = kelboPath('GET /work/sales', { reply });
export const workPurchases = kelboAction('work.purchases', { reply });
export const workSales = kelboAction('work.sales', { reply });
