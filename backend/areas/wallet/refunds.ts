import { formatMoney, majorUnits, minorUnits, parseMoney } from '../../../base/money';
import { type Backend, type DevRow, Refusal } from '../area';

/** A payment, of which the office can give something back. Amounts are in kobo. */
export interface Refundable {
  id: string;
  refundable: number;
  /** What the business has of it, or gets. */
  price: number;
  refunds: number;
}

export const refundColumns = `refundable(due), refund_count as refunds,
  (select kobo(total_tailor_amount) from cofra_brovik_releases where receivable_id = due.id) as price`;

/** The buttons for the price, for all of it, and for any other sum. */
export function refundOffers({ refundable, price }: Refundable): DevRow['actions'] {
  if (!refundable) return {};
  const offer = (kobo: number) => {
    const sum = minorUnits(kobo);
    return { label: `Give back ${formatMoney(sum)}`, text: String(majorUnits(sum)) };
  };
  return {
    ...(price > 0 && price < refundable && { refundPrice: offer(price) }),
    refundAll: offer(refundable),
    refund: {
      label: 'Give back…',
      asks: `Naira, up to ${formatMoney(minorUnits(refundable))}`,
      example: '10000',
    },
  };
}

/**
 * The key of a row from which money is given back. It counts the refunds, so that pressing a button twice
 * gives it back once.
 */
export const refundKey = (id: string, { refunds }: Pick<Refundable, 'refunds'>) =>
  `${id}/${refunds + 1}`;

export const subjectOf = (key: string) => key.split('/')[0] ?? '';

/** Gives back a sum in naira. The function takes the key's parts and the kobo. */
export const refundBy =
  (name: 'refund_payment' | 'refund_case') =>
  async ({ database }: Backend, key: string, naira: string) => {
    const sum = parseMoney(naira);
    if (!sum) throw new Refusal(400, 'no_amount', 'Enter an amount in naira.');
    await database.query(`select ${name}($1, $2, $3)`, [...key.split('/'), sum.minor]);
  };
