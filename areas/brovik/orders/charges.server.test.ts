/*
 * Checks that the totals computed on the phone equal those the server stores, to the kobo, over 60
 * prices. One test haggles over a market garment and compares the grand total of each reply; the
 * other writes an order again and again and reads the total of its receivable. Both need a running
 * backend, and each write builds on what the steps before it have stored.
 */
import { agreeOnOrder } from '@/backend/testing/paidWork';
import { openBusiness, openClient, rowsOf } from '@/backend/testing/workshops';
import { computeMarketCharges, computeOrderCharges } from '../policies/charges';
import { type Policies, policies as slice } from '../policies/policies';
import { marketPolicyOf } from '../records/money/policies';
import type { BrovikOrder } from '../records/work/orders';
import { chargesFor } from './editOrder';

const initial = slice.initial() as Policies;
const withTax = (vatPercent: string): Policies => ({
  ...initial,
  financeSettings: { vatPercent, source: 'test' },
  serviceChargePolicy: { ...initial.serviceChargePolicy, percent: 5, fgcPercent: 2 },
});

// 7.5 % of ₦29 ends in half a kobo, as does that of one price in forty.
const prices = Array.from({ length: 60 }, (_, index) => (290 + index * 398) / 10);

test('phone and server ask the same for a garment of the market', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  const sides = { senderUid: ada.id, receiverUid: folake.id, requestKind: 'market_purchase' };
  const { id: marketListingId } = await folake.upsertMarketListing({
    ...{ id: `MKT-${folake.id}`, sellerUid: folake.id, title: 'Adire Gown', quantity: 1 },
    metadata: { askingPrice: 200, pricingMode: 'bargainable' },
  });
  const delivery = { marketDeliveryMethod: 'delivery', marketDeliveryAddress: '14 Macaulay Way' };
  const id = `MREQ-${marketListingId}`;
  let request = await ada.upsertBrovikJobRequest(id, { ...sides, marketListingId, ...delivery });
  for (const [index, price] of prices.entries()) {
    const terms = { negotiationStatus: 'tailor_proposed', proposalVersion: index + 1 };
    // Each round sends back the request from the last reply with the next version, so the 60
    // proposals form one bargain.
    request = await folake.upsertBrovikJobRequest(id, {
      ...{ ...request, ...terms, labourAmount: price, marketDeliveryFee: 29 },
    });
    const { marketVatPercent, marketVanticPercent, marketDgcPercent, marketGrandTotal } = request!;
    // The rates come from the server's reply, so the comparison tests the arithmetic and not
    // whether both sides have the same settings.
    const rules = {
      ...withTax(String(marketVatPercent)),
      marketPolicy: marketPolicyOf({
        ...{ vanticPercent: marketVanticPercent, dgcPercent: marketDgcPercent },
      }),
    };
    const sale = { garmentAmount: price, deliveryMethod: 'delivery', deliveryFee: 29 };
    expect([price, computeMarketCharges(rules, sale).total]).toEqual([price, marketGrandTotal]);
  }
});

test('and for the work on an order, also where the business has typed the total', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  const order = (await agreeOnOrder(ada, folake))!;
  const id = `PI-${order.id}`;
  const registered = {
    p_reference: `VURE-${id}`,
    p_payload: { invoice_id: id, order_id: order.id },
  };
  // Registered before the loop, since the loop only writes the order and expects the receivable's
  // total to follow.
  await folake.client.rpc('cofra_upsert_brovik_receivable', registered).throwOnError();

  for (const price of prices) {
    const { total, ...charges } = computeOrderCharges(withTax('7.5'), {
      ...{ subtotal: price, fabricCost: price, fabricSource: 'tailor' },
    });
    const priced = { ...order, ...charges, totalAmount: total } as BrovikOrder;
    // A computed total of 62.21 would be retyped as 62.03. chargesFor then has to split the new
    // total backwards, from the rates and fabric amounts in priced.
    const retyped = { ...priced, ...chargesFor(priced, Math.round(total) + 0.03) };
    for (const written of [priced, retyped]) {
      await folake.upsertBrovikOrder(order.id, written);
      const [due] = await rowsOf(folake, 'cofra_receivables', { invoice_id: id });
      // The price stands on both sides so that a failure shows which one broke. A missing
      // receivable gives undefined and fails too.
      expect([price, due?.total]).toEqual([price, written.totalAmount]);
    }
  }
});
