/*
 * Turns offered terms into commercial terms, or refuses them with a 422 that says what to correct.
 * The currency is checked first, then the expiry, the texts and the items, so the first problem
 * found is the one reported.
 */
import {
  type CommercialTerms,
  type OfferedTerms,
  termLimits,
} from '../../../../contract/kelbo/terms';
import { Refusal } from '../../area';
import { isAhead } from './deal';

/**
 * Text of nothing but spaces counts as empty, while the limit applies to the untrimmed length.
 */
const isText = (text: string, limit: number) => text.trim() !== '' && text.length <= limit;

/** Checks the terms, and counts their total. */
export function completeTerms(terms: OfferedTerms, currency: string): CommercialTerms {
  const refuse = (message: string) => new Refusal(422, 'bad_terms', message);
  const { scope, deliveryTerms, expiresAt, lines } = terms;
  if (!currency || terms.currency !== currency) {
    throw refuse(currency ? `The prices have to be in ${currency}.` : 'There is no currency yet.');
  }
  if (!isAhead(expiresAt)) throw refuse('The terms have to be valid until a later time.');
  if (!isText(scope, termLimits.scope) || !isText(deliveryTerms, termLimits.deliveryTerms)) {
    throw refuse('Enter the scope and delivery terms.');
  }
  if (!lines.length || lines.length > termLimits.lines) {
    throw refuse(`Enter between 1 and ${termLimits.lines} items.`);
  }
  // BigInt keeps the sum exact while it grows. Three items at 250 and one at 1000 make 1750 minor
  // units.
  let total = BigInt(0);
  for (const { label, quantity, unitAmountMinor } of lines) {
    const isSound =
      isText(label, termLimits.label) &&
      quantity >= 1 &&
      quantity <= termLimits.quantity &&
      unitAmountMinor >= 0 &&
      Number.isSafeInteger(unitAmountMinor);
    if (!isSound) throw refuse('Each item needs a description, a whole quantity and a price.');
    total += BigInt(quantity) * BigInt(unitAmountMinor);
  }
  // Above this limit, the conversion to a number below could round the amount.
  if (total > BigInt(Number.MAX_SAFE_INTEGER)) throw refuse('The total is too large.');
  return {
    ...terms,
    expiresAt: new Date(expiresAt).toISOString(),
    amountMinor: Number(total),
  };
}
