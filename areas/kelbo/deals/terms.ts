import { dayOf } from '@/base/dates';
import { PlainFailure } from '@/base/failure';
import { decimalText, formatWithCode, minorUnits, parseMoney } from '@/base/money';
import { type OfferedTerms, termLimits } from '@/contract/kelbo/terms';
import { randomUuid } from '@/platform/security/random';
import { serverNow } from '@/server/clock';

interface FormLine {
  /** Never sent. */
  key: string;
  label: string;
  quantity: string;
  price: string;
}

/** Terms as somebody types them. */
export interface CommercialTermsForm {
  scope: string;
  deliveryTerms: string;
  /** The time on this phone's clock: YYYY-MM-DD HH:mm. */
  expiresAt: string;
  lines: readonly FormLine[];
}

/** "NGN 1,250.00" */
export const money = (amountMinor: number, currency: string): string =>
  formatWithCode(minorUnits(amountMinor, currency));

export const baseLine = (): FormLine => ({
  key: randomUuid(),
  label: '',
  quantity: '1',
  price: '',
});

const day = 24 * 60 * 60 * 1000;

function localText(moment: Date): string {
  const [hours, minutes] = [moment.getHours(), moment.getMinutes()];
  return `${dayOf(moment)} ${`${hours}`.padStart(2, '0')}:${`${minutes}`.padStart(2, '0')}`;
}

/** Prices in another currency can't be taken over. */
export function startForm(currency: string, terms?: OfferedTerms | null): CommercialTermsForm {
  const proposed = Date.parse(terms?.expiresAt ?? '');
  const expiry = proposed > serverNow() ? proposed : serverNow() + day;
  return {
    scope: terms?.scope ?? '',
    deliveryTerms: terms?.deliveryTerms ?? '',
    expiresAt: localText(new Date(expiry)),
    lines: terms?.lines.map(({ label, quantity, unitAmountMinor }) => ({
      key: randomUuid(),
      label,
      quantity: String(quantity),
      price: currency === terms.currency ? decimalText(minorUnits(unitAmountMinor, currency)) : '',
    })) ?? [baseLine()],
  };
}

/** The moment that the text names, in the future. */
export function parseKelboExpiry(text: string): Date {
  const parts = /^(\d{4})-(\d\d)-(\d\d) (\d\d):(\d\d)$/.exec(text)?.slice(1).map(Number) ?? [];
  const [year = Number.NaN, month = 1, date, hours, minutes] = parts;
  const moment = new Date(year, month - 1, date, hours, minutes);
  // 30 February becomes a day in March, and an hour that summer time skips another one.
  if (!(moment.getTime() > serverNow()) || localText(moment) !== text) {
    throw new PlainFailure('Enter a future date and time in YYYY-MM-DD HH:mm format.');
  }
  return moment;
}

/** "28500.50" or "28,500.50": only groups of three have a comma before them. */
const writtenPrice = /^(\d+|\d{1,3}(,\d{3})+)(\.\d+)?$/;

/** The terms to send. What it throws can be shown. */
export function draftTerms(form: CommercialTermsForm, currency: string): OfferedTerms {
  const expiresAt = parseKelboExpiry(form.expiresAt).toISOString();
  const [scope, deliveryTerms] = [form.scope.trim(), form.deliveryTerms.trim()];
  if (!scope || !deliveryTerms) throw new PlainFailure('Enter the scope and delivery terms.');
  const lines = form.lines.map((line, index) => {
    const label = line.label.trim();
    const typed = line.price.trim();
    const price = writtenPrice.test(typed) ? parseMoney(typed, currency) : null;
    const quantity = /^\d+$/.test(line.quantity) ? Number(line.quantity) : 0;
    if (!label || !price || quantity < 1 || quantity > termLimits.quantity) {
      throw new PlainFailure(
        `Enter a description, whole quantity and valid unit price for item ${index + 1}.`,
      );
    }
    return { label, quantity, unitAmountMinor: price.minor };
  });
  return { scope, deliveryTerms, currency, expiresAt, lines };
}
