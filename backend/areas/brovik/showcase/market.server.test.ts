/*
 * Follows garments on the market from listing to sale, with one seller and one buyer shared by the
 * tests. `list` offers a garment, `wish` is the buyer's request for it, and `conclude` writes the
 * agreement straight into its table as the seller. The helpers send false amounts and states on
 * purpose, so that the tests show which values the backend sets itself. Other tests cover what
 * buyers are told, which works they see and what is left when a business goes.
 */
import type { Fields } from '@/base/fields';
import { crossing } from '../../../testing/crossing';
import { takeFilm } from '../../../testing/films';
import { pushesTo, runDevAction } from '../../../testing/server';
import { untilSo } from '../../../testing/waiting';
import {
  type Business,
  type Client,
  changeAsServer,
  openBusiness,
  openClient,
  rowsOf,
} from '../../../testing/workshops';

let folake: Business;
let ada: Client;

beforeAll(async () => {
  [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
});

let listed = 0;

/**
 * Each garment gets a new id, so a test can sell out or sell its own without touching another's.
 */
function list(metadata: Fields, quantity = 1) {
  listed += 1;
  const garment = { id: `MKT-${folake.id}-${listed}`, sellerUid: folake.id, title: 'Adire Gown' };
  return folake.upsertMarketListing({ ...garment, quantity, metadata });
}

/**
 * The garment amounts and the labour of 1 are claims that the stored request must not keep. The
 * asking price has to match the listing, or the request is refused. One amount is sent in both
 * spellings, to see that neither gets through.
 */
const wish = (listingId: string, more: Fields = {}) => ({
  senderUid: ada.id,
  receiverUid: folake.id,
  requestKind: 'market_purchase',
  marketListingId: listingId,
  marketAskingPrice: 200,
  marketGarmentAmount: 1,
  market_garment_amount: 1,
  marketPricingMode: 'fixed',
  labourAmount: 1,
  negotiationStatus: 'fixed_price_requested',
  ...more,
});

/**
 * Claims to be paid and names no real listing, which the stored agreement must not take over. A
 * refusal comes back in `error`, unless the caller adds throwOnError.
 */
const conclude = (requestId: string, more: Fields = {}) =>
  folake.client
    .from('brovik_market_agreements')
    .insert({
      id: `MAG-${requestId}`,
      request_id: requestId,
      listing_id: 'any',
      seller_uid: folake.id,
      buyer_uid: ada.id,
      payment_status: 'paid',
      ...more,
    })
    .select()
    .single();

test('the price comes from the listing, and its limits reach nobody but the seller', async () => {
  const limits = { minimumAcceptablePrice: 150, autoDeclineBelow: 100 };
  const { id } = await list({ askingPrice: 200, pricingMode: 'bargainable', ...limits });
  const [seen] = await rowsOf(ada, 'brovik_market_listings', { id });
  // toEqual allows no further fields, so a limit that leaked into the metadata would fail here.
  expect(seen?.metadata).toEqual({ askingPrice: 200, pricingMode: 'bargainable' });
  expect(await rowsOf(ada, 'brovik_market_limits', {})).toEqual([]);
  expect(await rowsOf(folake, 'brovik_market_limits', { listing_id: id })).toMatchObject([limits]);

  const requestId = `MREQ-${id}`;
  // A phone that still shows 180 must not buy at 200 without its owner knowing.
  const old = ada.upsertBrovikJobRequest(requestId, wish(id, { marketAskingPrice: 180 }));
  await expect(old).rejects.toThrow('The price has changed. It is ₦200 now.');
  const request = await ada.upsertBrovikJobRequest(requestId, wish(id));
  expect(request).toMatchObject({
    negotiationStatus: null,
    labourAmount: 200,
    marketGarmentAmount: 200,
    marketPricingMode: 'bargainable',
    marketListingSnapshot: { title: 'Adire Gown', askingPrice: 200 },
  });
  // Searches the whole answer as text, so that a limit hidden deep in the listing's snapshot is
  // found as well.
  expect(JSON.stringify(request)).not.toMatch(/minimumAcceptablePrice|market_garment_amount/);
  // The price is open to bargaining, so the request alone isn't enough for a sale. At a fixed
  // price, as in later tests, it is.
  const early = await conclude(requestId);
  expect(early.error?.message).toMatch('must approve the current terms');

  const proposal = { negotiationStatus: 'tailor_proposed', proposalVersion: 1, labourAmount: 190 };
  const proposed = await folake.upsertBrovikJobRequest(requestId, { ...request, ...proposal });
  // Builds on the first proposal each time and claims version 2, so a second call is out of date
  // once the first has been stored.
  const offer = (labourAmount: number) =>
    ada.upsertBrovikJobRequest(requestId, {
      ...{ ...proposed, negotiationStatus: 'client_countered', proposalVersion: 2, labourAmount },
    });
  // A limit that could be tried out would be no secret: each offer below it is a round, and the seller's turn.
  const declined = await offer(99);
  // 99 lies below the 100 of autoDeclineBelow. The offer is still stored as a round, with a mark
  // that it was declined.
  expect(declined).toMatchObject({
    ...{ negotiationStatus: 'client_countered', marketCounterDeclined: true },
    proposalHistory: [{ isDeclined: false }, { labourAmount: 99, isDeclined: true }],
  });
  // 100 would be high enough, but version 2 is taken and the seller has to move next. The buyer
  // can't feel their way up to the limit.
  await expect(offer(100)).rejects.toThrow('has changed meanwhile');
  expect((await conclude(requestId)).error?.message).toMatch('must approve the current terms');
  const again = { negotiationStatus: 'tailor_proposed', proposalVersion: 3, labourAmount: 120 };
  const next = await folake.upsertBrovikJobRequest(requestId, { ...declined, ...again });
  // An offer of exactly 100 isn't below the limit, so it stands, although it is less than the
  // minimum of 150.
  const fair = { negotiationStatus: 'client_countered', proposalVersion: 4, labourAmount: 100 };
  expect(await ada.upsertBrovikJobRequest(requestId, { ...next, ...fair })).toMatchObject({
    marketCounterDeclined: false,
  });
  // The last terms are the buyer's own, so the seller can conclude without a further approval.
  expect((await conclude(requestId)).error).toBeNull();
});

test('whoever waits for an answer hears that the last piece is gone, and that there is one again', async () => {
  const { id } = await list({ askingPrice: 200 });
  await ada.upsertBrovikJobRequest(`MREQ-${id}`, wish(id));
  const see = async () =>
    (await ada.listSentJobRequests(ada.id)).find((each) => each.id === `MREQ-${id}`);
  // Looks for the request's id as well as the title, as other tests send the same buyer pushes
  // too.
  const isTold = async (title: string) =>
    (await pushesTo(ada)).some((push) => push.title === title && push.requestId === `MREQ-${id}`);
  await changeAsServer(folake, 'brovik_market_listings', id, { quantity: 0 });
  expect(await see()).toMatchObject({ marketSoldOut: true });
  // The list shows the change at once, while the push may take a moment and has to be waited for.
  await untilSo(() => isTold('Garment Sold Out'));
  await changeAsServer(folake, 'brovik_market_listings', id, { quantity: 1 });
  expect(await see()).toMatchObject({ marketSoldOut: false });
  await untilSo(() => isTold('Garment Available Again'));
});

test('no sale comes of a request that another phone of the seller declines at this moment', async () => {
  const { id } = await list({ askingPrice: 200, pricingMode: 'fixed' });
  await ada.upsertBrovikJobRequest(`MREQ-${id}`, wish(id));
  const sql = 'delete from brovik_job_requests where id = $1';
  // Lets the seller's deletion meet the sale halfway. throwOnError turns the database's refusal
  // into a rejected promise, which is what the status below tells.
  const sold = await crossing({ by: folake, sql, values: [`MREQ-${id}`] }, () =>
    conclude(`MREQ-${id}`).throwOnError(),
  );
  expect(sold.status).toBe('rejected');
});

test('a price that phones can’t count with reaches nobody', async () => {
  // Beyond 2^53 - 1, about 9 × 10^15, JavaScript numbers no longer hold every whole number.
  await expect(list({ askingPrice: 1e17 })).rejects.toThrow('too large');
});

test('listings bear the name that the business has now', async () => {
  const musa = await openBusiness('Musa Styles');
  const listing = { sellerUid: musa.id, businessName: 'Tailor Business', title: 'Kaftan' };
  const { id, businessName } = await musa.upsertMarketListing({ ...listing, id: `MKT-${musa.id}` });
  expect(businessName).toBe('Musa Styles');
  // The listing isn't saved again after this, so the new name has to reach it from the profile.
  await musa.upsertBusinessProfile(musa.id, {
    ...{ stableShopId: musa.shopId, businessName: 'Bello & Sons' },
  });
  expect(await rowsOf(ada, 'brovik_market_listings', { id })).toMatchObject([
    { business_name: 'Bello & Sons' },
  ]);
});

test('a sale has the agreed charges, one agreement, and moves on only when it is paid', async () => {
  const { id } = await list({ askingPrice: 200, pricingMode: 'bargainable' });
  const requestId = `MREQ-${id}`;
  const delivery = {
    marketDeliveryMethod: 'delivery',
    marketDeliveryAddress: '14 Herbert Macaulay Way',
  };
  const request = await ada.upsertBrovikJobRequest(requestId, wish(id, delivery));
  // The seller sets the delivery fee, but the grand total of 9,999 is a false claim that must not
  // reach the agreement.
  const proposed = await folake.upsertBrovikJobRequest(requestId, {
    ...request,
    ...{ negotiationStatus: 'tailor_proposed', proposalVersion: 1, labourAmount: 200 },
    ...{ marketDeliveryFee: 15, marketGrandTotal: 9_999 },
  });
  // 7.5 % tax and 5 % Vantic on the garment, 3 % DGC on the delivery.
  expect(proposed).toMatchObject({
    marketVatAmount: 15,
    marketVanticAmount: 10,
    marketDgcAmount: 0.45,
  });
  await ada.upsertBrovikJobRequest(requestId, {
    ...proposed,
    negotiationStatus: 'client_approved',
  });

  const { data: agreement } = await conclude(requestId, { total_amount: 1 }).throwOnError();
  // 200 for the garment, 15 for delivery, 15 tax, 10 Vantic and 0.45 DGC make 240.45. Neither the
  // total of 1 nor the claim to be paid was taken over.
  expect(agreement).toMatchObject({
    agreed_garment_amount: 200,
    total_amount: 240.45,
    payment_status: 'unpaid',
    buyer_uid: ada.id,
    policy_snapshot: { disputeReturn: { applicableReturnPeriodHours: 72 } },
  });
  // A new id doesn't help: 23505 is Postgres's code for a broken unique constraint, here a second
  // agreement for the same request.
  expect((await conclude(requestId, { id: 'MAG-2' })).error).toMatchObject({ code: '23505' });

  // Claims the payment along with each step, so the refusal below shows that the seller can't
  // declare the sale paid.
  const move = (phone: Client, fulfilment_status: string, more = {}) =>
    phone.client
      .from('brovik_market_agreements')
      .update({ fulfilment_status, payment_status: 'paid', ...more })
      .eq('id', agreement.id)
      .select();
  expect((await move(folake, 'packaged')).error?.message).toMatch('is awaiting payment now');
  // The buyer gets no error but an empty list, as the update reaches no row for them.
  expect((await move(ada, 'packaged')).data).toEqual([]);
  // With the payment recorded by the server, the next thing in the way is the missing film.
  await changeAsServer(folake, 'brovik_market_agreements', agreement.id, {
    fulfilment_status: 'paid',
  });
  expect((await move(folake, 'packaged')).error?.message).toMatch('packaging video first');
  const packaging_evidence_id = await takeFilm(folake, 'tb_original_packaging_video', {
    market_agreement_id: agreement.id,
  });
  expect((await move(folake, 'packaged', { packaging_evidence_id })).data).toMatchObject([
    { packaged_at: expect.any(String) },
  ]);
});

test('nothing is due for an order that is written after its garment was sold to somebody else', async () => {
  const { id } = await list({ askingPrice: 200, pricingMode: 'fixed' });
  await ada.upsertBrovikJobRequest(`MREQ-${id}`, wish(id));
  const { data: sale } = await conclude(`MREQ-${id}`).throwOnError();
  await changeAsServer(folake, 'brovik_market_listings', id, { quantity: 0 });
  const order = { businessUid: folake.id, jobRequestId: `MREQ-${id}`, marketAgreementId: sale.id };
  // The phone still believes that 225 is due. The answer has to put the balance at 0, or the buyer
  // would be asked to pay for a garment that is gone.
  const old = { ...order, fulfilmentStatus: 'awaiting_payment', totalAmount: 225, balance: 225 };
  expect(await folake.upsertBrovikOrder(`BM-MKT-${id}`, old)).toMatchObject({
    ...{ fulfilmentStatus: 'sold_out', balance: 0 },
  });
});

test('nobody can ask for a garment that is sold out or paused', async () => {
  // The request names the listed price of 200, so it is the quantity of 0 that it fails on.
  const { id } = await list({ askingPrice: 200 }, 0);
  await expect(ada.upsertBrovikJobRequest(`MREQ-${id}`, wish(id))).rejects.toThrow('not on offer');
});

test('others see only works that their client allowed, without ratings of the business’s own', async () => {
  const work = {
    ...{ tailorUid: folake.id, catalogKind: 'completed_work_portfolio' },
    ...{ visibility: 'client_visible', ratingVerified: true, ratingEvidence: { rating: 5 } },
  };
  // The two works differ in the client's consent alone, so that is what keeps the second from the
  // buyer's list.
  await folake.upsertBrovikCatalogItem('CAT-yes', { ...work, clientConsent: 'allowed' });
  await folake.upsertBrovikCatalogItem('CAT-no', { ...work, clientConsent: 'withdrawn' });
  const seen = await ada.listBrovikCatalog(folake.id);
  expect(seen.map(({ id }) => id)).toEqual(['CAT-yes']);
  expect(seen[0]).not.toHaveProperty('ratingVerified');
  await folake.deleteBrovikCatalogItem('CAT-yes');
  // Edits the work from a copy that was opened before the deletion. Saving it must fail rather
  // than bring the work back.
  const edit = folake.saveCatalogWork(
    'CAT-yes',
    { ...work, title: 'Iro' },
    { opened: seen[0]!, sent: null },
  );
  await expect(edit).rejects.toThrow('deleted on another phone');
  expect(await ada.listBrovikCatalog(folake.id)).toEqual([]);
});

test('nobody waits to be paid, or to pay, once the other side has left', async () => {
  const { id } = await list({ askingPrice: 200, pricingMode: 'fixed' });
  await ada.upsertBrovikJobRequest(`MREQ-${id}`, wish(id));
  await conclude(`MREQ-${id}`).throwOnError();
  await runDevAction('people/remove', folake.id);
  const ofRequest = { request_id: `MREQ-${id}` };
  // The agreement outlives the seller's account, so the buyer can still see that it was cancelled.
  expect(await rowsOf(ada, 'brovik_market_agreements', ofRequest)).toMatchObject([
    { payment_status: 'cancelled', fulfilment_status: 'cancelled' },
  ]);
});
