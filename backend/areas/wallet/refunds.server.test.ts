/*
 * Runs refunds against a test server and checks what they do to both wallets, the invoices, the
 * order, a market sale and the right to leave. Tests mostly start from a paid order, move the
 * business's share on through an early share, a receipt or a withdrawal, and then send money back
 * through office actions. The tests share one finance person, who approves and settles
 * withdrawals, while businesses and clients are new in each test. After each test the ledger has
 * to add up, so a refund that books one side alone fails even where a test doesn't look at it.
 */
import type { Fields } from '@/base/fields';
import { crossing } from '../../testing/crossing';
import { takeFilm } from '../../testing/films';
import {
  agreeOnOrder,
  checkBills,
  openWallet,
  payInvoice,
  sendInvoice,
  writeInvoice,
} from '../../testing/paidWork';
import {
  askApi,
  createHostedClient,
  type Person,
  runDevAction,
  sentPushes,
  signUpPerson,
} from '../../testing/server';
import {
  type Business,
  type Client,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '../../testing/workshops';

let finance: Person;

// The role has to be there before the first test, since withdrawals are approved and settled
// through this person's own client.
beforeAll(async () => {
  finance = await signUpPerson('Finance');
  await runDevAction('staff/setRoles', finance.id, 'super_admin');
});

// Whatever the tests have done, no kobo may have appeared or vanished.
afterEach(async () => {
  const { data } = await createHostedClient().rpc('check_ledger').throwOnError();
  expect(data).toEqual({ sum: 0, wrong: 0 });
});

/** A client has paid ₦89,385, of which ₦83,000 are for the business. */
async function openPaidOrder() {
  // The wallet gets exactly what the invoice costs, so it is at 0 after the payment. Whatever the
  // client has later is therefore what came back. The charges are the difference: 89,385 - 83,000
  // = 6,385.
  const [tailor, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  await shakeHands(ada, tailor);
  await openWallet(ada, 89_385);
  const order = await agreeOnOrder(ada, tailor);
  const reference = await sendInvoice(tailor, order);
  await payInvoice(ada, reference, 89_385);
  const [due] = await rowsOf(ada, 'cofra_receivables', { cofra_reference: reference });
  // The number names the refund within its payment: a second call with the same number pays
  // nothing more, while a further refund needs the next number. The amount is in naira.
  const refund = (number: number, naira: number) =>
    runDevAction('heldMoney/refund', `${String(due?.id)}/${number}`, String(naira));
  return { tailor, ada, order, reference, refund };
}

/**
 * The wallet row holds kobo, and tests compare naira. Somebody without a wallet row counts as
 * having 0.
 */
const balanceOf = async ({ client }: Person) => {
  const { data } = await client.from('cofra_wallets').select().throwOnError();
  return (data?.[0]?.balance ?? 0) / 100;
};

/**
 * The business asks with its session token, and finance then approves and settles that request, in
 * this order. The share is in the business's wallet afterwards, before the client has the garment.
 */
async function takeEarlyShare({ client, token }: Business, reference: string) {
  const asked = { p_session_token: token, p_cofra_reference: reference };
  const { data } = await client
    .rpc('cofra_brovik_create_my_governed_request', asked)
    .throwOnError();
  for (const action of ['approve', 'settle']) {
    const decision = { p_action: action, p_actor_uid: finance.id, p_reason: 'A test' };
    await finance.client
      .rpc('cofra_transition_withdrawal', {
        ...{ ...decision, p_request_id: data.id, p_settlement_reference: '' },
      })
      .throwOnError();
  }
}

const receive = ({ client }: Business, job: string) =>
  client.rpc('release_as_server', { p_job: job }).throwOnError();

/**
 * Takes the first release, which is enough because a business here has one paid order at most.
 */
const releaseOf = async ({ client, token }: Business) => {
  const { data } = await client
    .rpc('cofra_brovik_list_my_funds', { p_session_token: token })
    .throwOnError();
  return data.releases[0] as Fields;
};

/**
 * The latest receipt comes first, and refunds have a negative amount.
 */
const receiptsOf = async (client: Client) =>
  (await client.listWalletReceipts(client.id)).map(({ amount }) => amount);

// The moments differ in how much of the 83,000 has reached the business's wallet: nothing, the
// early share of 60,500, or all of it. The steps after that are the same for all three.
test.each(['before an early share', 'after it', 'after the receipt'])(
  'money goes back in part and then whole, %s',
  async (moment) => {
    const { tailor, ada, order, reference, refund } = await openPaidOrder();
    if (moment === 'after it') await takeEarlyShare(tailor, reference);
    if (moment === 'after the receipt') await receive(tailor, order.id);
    const before = await balanceOf(tailor);

    // The office presses twice.
    await Promise.all([refund(1, 30_000), refund(1, 30_000)]);
    // Both presses carry number 1, so 30,000 goes back and not 60,000.
    expect(await balanceOf(ada)).toBe(30_000);
    // A refund takes what is still held first, and the rest from the business's wallet. After an
    // early share of 60,500, 22,500 is held, so the wallet gives 7,500 and keeps 53,000. Before
    // it, all 83,000 is held and the wallet stays at 0. After the receipt nothing is held, and the
    // wallet gives the whole 30,000.
    const held = 83_000 - before;
    expect(await balanceOf(tailor)).toBe(before - Math.max(30_000 - held, 0));
    expect(await releaseOf(tailor)).toMatchObject({
      total_tailor_amount: 53_000,
      // Of what hasn't been transferred, the same part as before: 60,500 of 83,000.
      initial_access_amount: moment === 'before an early share' ? 38_632.53 : 53_000,
      approved_wallet_amount: await balanceOf(tailor),
    });
    await checkBills(tailor);
    const [invoice] = await ada.listClientProformaInvoices(ada.id);
    // A refund in part leaves the invoice and the order paid; the refunded amount alone tells of
    // it.
    expect(invoice).toMatchObject({ paymentStatus: 'paid', refundedAmount: 30_000 });
    expect(await ada.getOrder(order.id)).toMatchObject({
      ...{ paymentStatus: 'paid', refundedAmount: 30_000 },
    });

    // With the 30,000 from before, this is the whole share of the business. The charges of 6,385
    // stay paid, which is why the client is at 83,000 and not at 89,385.
    await refund(2, 53_000);
    expect([await balanceOf(ada), await balanceOf(tailor)]).toEqual([83_000, 0]);
    await checkBills(tailor);
    expect(await releaseOf(tailor)).toMatchObject({
      ...{ total_tailor_amount: 0, initial_access_amount: 0, approved_wallet_amount: 0 },
      wallet_transfer_state: 'returned',
    });
    expect(await rowsOf(ada, 'cofra_requests', {})).toMatchObject([
      { status: 'cancelled', payment_status: 'refunded' },
    ]);
    // The status still says that the payment came in. That the money went back is in the financial
    // status.
    expect(await rowsOf(ada, 'cofra_receivables', {})).toMatchObject([
      { status: 'paid_funds_governed', financial_status: 'returned' },
    ]);
    // An old copy of the business takes nothing of it back.
    await writeInvoice(tailor, order.id, { delivery_status: 'draft', total: 1 });
    expect(await ada.listClientProformaInvoices(ada.id)).toMatchObject([
      { status: 'cancelled', paymentStatus: 'refunded', refundedAmount: 83_000 },
    ]);
    // This invoice is about the charges alone, so its amounts don't change with the refund of the
    // business's share.
    expect(await ada.listClientOfficialInvoices(ada.id)).toMatchObject([
      { status: 'refunded', totalAmount: 6_385, paidAmount: 6_385, balance: 0 },
    ]);
    expect(await receiptsOf(ada)).toEqual([-53_000, -30_000, 89_385]);

    const refunded = { paymentStatus: 'refunded', paidAmount: 89_385, balance: 0 };
    // This copy of the order is from before the payment. Saving it must not wipe out what the
    // server knows about the payment and its refunds.
    const stored = await tailor.upsertOrder({ ...order, status: 'ready' });
    expect(stored).toMatchObject({ ...refunded, cofraPayments: [{ amount: 89_385 }] });
    // Three calls have been made so far, but two refunds, and the timeline counts refunds.
    expect(stored!.timeline.filter(({ type }) => type === 'cofra_refund')).toHaveLength(2);
    // Once the money is back, the business can't hand the order over, delete it or take it up
    // again. Cancelling it is still possible.
    const packed = tailor.upsertOrder({ ...stored, handoverStatus: 'prepare_handover' });
    await expect(packed).rejects.toThrow('has got the money back');
    await expect(tailor.deleteBrovikOrder(order.id)).rejects.toThrow('be deleted any more');
    expect(await tailor.upsertOrder({ ...stored, status: 'cancelled' })).toMatchObject({
      ...refunded,
      status: 'cancelled',
    });
    const reopened = tailor.upsertOrder({ ...stored, status: 'in_progress' });
    await expect(reopened).rejects.toThrow('Take a new order instead');
    // Also the charges can go back, and no kobo more.
    await expect(refund(3, 6_386)).rejects.toThrow('Up to ₦6,385');
    // The refused attempt hasn't used up number 3. Now 83,000 + 6,385 = 89,385 are back, all that
    // the client ever paid.
    await refund(3, 6_385);
    expect(await balanceOf(ada)).toBe(89_385);
    await checkBills(tailor);
    expect(
      (await sentPushes()).filter(({ data }) => data.title === 'Your Money Is Back'),
    ).not.toEqual([]);
  },
);

test('who has got the money back can delete an order that had left', async () => {
  const { tailor, ada, order, refund } = await openPaidOrder();
  const film = await takeFilm(tailor, 'tb_original_packaging_video', { order_id: order.id });
  const ready = await tailor.upsertOrder({ ...order, status: 'ready', packagingEvidenceId: film });
  await tailor.upsertOrder({ ...ready, handoverStatus: 'dispatched' });
  // The business's share is enough here: the client may delete the order although the charges
  // haven't gone back.
  await refund(1, 83_000);
  await ada.deleteBrovikOrder(order.id);
  expect(await ada.getOrder(order.id)).toBeNull();
});

test('both wallets say who was on the other side', async () => {
  const { tailor, ada, order, reference, refund } = await openPaidOrder();
  await takeEarlyShare(tailor, reference);
  await receive(tailor, order.id);
  await refund(1, 30_000);
  // The client can withdraw this because the refund has just put 30,000 into the empty wallet.
  await runDevAction('wallet/withdraw', ada.id, '10000');
  const historyOf = async ({ token }: Person) => {
    const { reply } = await askApi('/wallet/history?before=', { token });
    return (reply.movements as Fields[]).map((movement) => [movement.kind, movement.with]);
  };
  // The latest movement comes first. A withdrawal names the bank account, and funding the wallet
  // has nobody on the other side.
  expect(await historyOf(ada)).toEqual([
    ['withdraw', 'Zuma Bank 0123456789'],
    ['refund', 'Folake Couture'],
    ['pay', 'Folake Couture'],
    ['fund', null],
  ]);
  expect(await historyOf(tailor)).toEqual(
    ['refund', 'receipt', 'early_share'].map((kind) => [kind, 'Ada Obi']),
  );
});

test('a sale that hasn’t left ends with its refund, and the garment can be sold again', async () => {
  const [tailor, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  await openWallet(ada, 1000);
  const listing = { id: `MKT-${tailor.id}`, sellerUid: tailor.id, title: 'Gown', quantity: 1 };
  const price = { pricingMode: 'fixed', askingPrice: 200 };
  await tailor.upsertMarketListing({ ...listing, metadata: price });
  const wish = { requestKind: 'market_purchase', marketListingId: listing.id };
  await ada.upsertBrovikJobRequest(`MREQ-${ada.id}`, {
    ...{ senderUid: ada.id, receiverUid: tailor.id, ...wish },
  });
  const sales = () => tailor.client.from('brovik_market_agreements');
  const id = `MAG-${ada.id}`;
  const sides = { seller_uid: tailor.id, buyer_uid: ada.id, listing_id: listing.id };
  // The insert names the sale and its sides but no price. The total comes back with the row: 210
  // for an asking price of 200. The order, the payment and the refund below all use it.
  const { data: sale } = await sales()
    .insert({ id, request_id: `MREQ-${ada.id}`, ...sides })
    .select()
    .single()
    .throwOnError();
  const order = await tailor.upsertBrovikOrder(`BM-${ada.id}`, {
    ...{ businessUid: tailor.id, clientUid: ada.id, marketAgreementId: id },
    ...{ totalAmount: sale.total_amount, balance: sale.total_amount },
  });
  await payInvoice(ada, await sendInvoice(tailor, order), sale.total_amount);

  const report = {
    ...{ p_transaction_type: 'market', p_transaction_id: id, p_description: 'I don’t want it.' },
    ...{ p_reason: 'other', p_requested_outcome: 'full_refund' },
  };
  const { data } = await ada.client.rpc('brovik_create_dispute_case', report).throwOnError();
  // The part before the slash is the case here, not the payment, but the number works alike: two
  // presses at once give the 210 back once, and the wallet is at 1000 again.
  const giveBack = () =>
    runDevAction('tailoring-cases/refund', `${data.caseId}/1`, String(sale.total_amount));
  await Promise.all([giveBack(), giveBack()]);
  expect(await balanceOf(ada)).toBe(1000);
  expect(await rowsOf(ada, 'brovik_market_agreements', { id })).toMatchObject([
    { payment_status: 'refunded', fulfilment_status: 'cancelled' },
  ]);
  expect(await rowsOf(ada, 'brovik_market_listings', { id: listing.id })).toMatchObject([
    { quantity: 1 },
  ]);
  expect(await ada.getOrder(order.id)).toMatchObject({
    ...{ status: 'cancelled', fulfilmentStatus: 'cancelled', paymentStatus: 'refunded' },
  });
  // The seller writes to the table directly, so the refusal has to come from the database. Without
  // throwOnError it arrives as a value.
  const { error } = await sales().update({ fulfilment_status: 'packaged' }).eq('id', id);
  expect(error?.message).toMatch('This sale is cancelled now');
  const { data: thread } = await ada.client
    .rpc('brovik_list_dispute_case_messages', { p_ticket_id: data.caseId, p_limit: 9 })
    .throwOnError();
  // The list has to match in length too, so a second message about the same refund would fail
  // here.
  expect(thread.messages).toMatchObject([
    { body: 'I don’t want it.' },
    { body: '₦210 is back in the client’s Cofra wallet.' },
  ]);
  await checkBills(tailor);
});

/**
 * Gives the reason why somebody can't leave, or undefined if they have left.
 */
const leave = async ({ token }: Person) =>
  (await askApi('/push/account/delete', { token, body: { confirm: true } })).reply.error;

test('while a case is open, its money stays with the business, and so do both sides', async () => {
  const { tailor, ada, order } = await openPaidOrder();
  await receive(tailor, order.id);
  // The wallet now has 83,000 + 5,000 = 88,000. Withdrawing 5,001 would leave 82,999, less than
  // the case is about, while 5,000 leaves exactly enough.
  await runDevAction('wallet/deposit', tailor.id, '5000');
  const open = `select brovik_create_dispute_case('order', $1, 'damaged', 'full_refund', 'It is torn.')`;
  await crossing({ by: ada, sql: open, values: [order.id] }, async () => {});
  const withdraw = (naira: string) => runDevAction('wallet/withdraw', tailor.id, naira);
  await expect(withdraw('5001')).rejects.toThrow('₦83,000 of it has to stay');
  await withdraw('5000');

  // The business leaves at the moment at which its client reports a problem.
  const musa = await openBusiness('Arewa Stitches');
  await shakeHands(ada, musa);
  // Nothing has been paid for this order, so it is the case alone that keeps the business.
  const unpaid = await agreeOnOrder(ada, musa);
  const left = await crossing({ by: ada, sql: open, values: [unpaid.id] }, () => leave(musa));
  expect(left).toMatchObject({ value: expect.stringContaining('open case') });
  expect(await leave(ada)).toMatch('open case');
});

test('nobody leaves while money is on its way to them', async () => {
  const [musa, ada] = [await openBusiness('Arewa Stitches'), await openClient('Ada Obi')];
  await shakeHands(ada, musa);
  await openWallet(ada, 89_385);
  const order = await agreeOnOrder(ada, musa);
  const reference = await sendInvoice(musa, order);
  // The permit is for this reference and this amount, in kobo, and has to be given before the
  // payment runs.
  const permit = { p_pin: '1234', p_reference: reference, p_amount: 89_385_00 };
  await ada.client.rpc('cofra_confirm_pin', permit).throwOnError();
  const pay = 'select cofra_pay_brovik_receivable($1, $2)';
  const payment = { by: ada, sql: pay, values: [ada.id, reference] };
  const business = await crossing(payment, () => leave(musa));
  expect(business).toMatchObject({ value: expect.stringContaining('still holds ₦83,000') });

  await receive(musa, order.id);
  const [due] = await rowsOf(ada, 'cofra_receivables', { cofra_reference: reference });
  // The function takes kobo, unlike the office's action: 5,000,000 are ₦50,000. The client's
  // wallet was empty after paying, so the amount in the refusal below is this very refund.
  const refund = { sql: 'select refund_payment($1, 1, 5000000)', values: [due?.id] };
  const client = await crossing(refund, () => leave(ada));
  expect(client).toMatchObject({ value: expect.stringContaining('still ₦50,000') });
  await checkBills(musa);
});

test('a business that has got everything early stays until its client has the garment', async () => {
  const [musa, ada] = [await openBusiness('Arewa Stitches'), await openClient('Ada Obi')];
  await shakeHands(ada, musa);
  await openWallet(ada, 89_385);
  // With 100 percent the early share is the whole 83,000, so nothing is held any more after it.
  const order = await agreeOnOrder(ada, musa, {}, { labourWithdrawalPercent: 100 });
  const reference = await sendInvoice(musa, order);
  await payInvoice(ada, reference, 89_385);
  await takeEarlyShare(musa, reference);
  expect(await balanceOf(musa)).toBe(83_000);
  await runDevAction('wallet/withdraw', musa.id, '83000');
  // The wallet is empty, so no balance keeps the business here, just the receipt that is still to
  // come.
  expect(await leave(musa)).toMatch('not confirmed the receipt yet');

  // Its money is gone, so all that can go back are the charges.
  const [due] = await rowsOf(ada, 'cofra_receivables', { cofra_reference: reference });
  await runDevAction('heldMoney/refund', `${String(due?.id)}/1`, '6385');
  expect(await balanceOf(ada)).toBe(6_385);
  await runDevAction('heldMoney/release', String(due?.id));
  // The release by the office does for the client's receipt. The test asks no more than that this
  // reason is gone.
  expect(await leave(musa)).not.toMatch('confirmed the receipt');
  await checkBills(musa);
});

test('nothing moves where the business has spent the money, or somebody has left', async () => {
  const { tailor, ada, order, refund } = await openPaidOrder();
  await receive(tailor, order.id);
  await runDevAction('wallet/withdraw', tailor.id, '50000');
  // The business's rest, and the charges.
  await expect(refund(1, 89_385)).rejects.toThrow('Up to ₦39,385 can go back now');
  // 83,000 - 50,000 = 33,000 are left in the wallet, and 6,385 of charges make it 39,385. Asking
  // for more moves nothing at all, not even the part that is there.
  expect(await balanceOf(ada)).toBe(0);
  // What is there can go back.
  await refund(1, 33_000);

  const report = {
    ...{ p_transaction_type: 'order', p_transaction_id: order.id, p_description: 'It is torn.' },
    ...{ p_reason: 'damaged', p_requested_outcome: 'full_refund' },
  };
  const { data } = await tailor.client.rpc('brovik_create_dispute_case', report).throwOnError();
  // The business has opened this case, and it keeps the client from leaving as well.
  expect(await leave(ada)).toMatch('open case');
  await runDevAction('tailoring-cases/resolve', data.caseId);
  await runDevAction('wallet/withdraw', ada.id, '33000');
  const [withdrawal] = await rowsOf(finance, 'cofra_payout_requests', { uid: ada.id });
  // The withdrawal is carried through to its end, so that the client leaves with an empty wallet
  // and no payout under way.
  for (const action of ['approve', 'settle']) {
    await finance.client
      .rpc('cofra_transition_withdrawal', {
        ...{ p_request_id: withdrawal?.id, p_action: action, p_actor_uid: finance.id },
        ...{ p_reason: '', p_settlement_reference: '' },
      })
      .throwOnError();
  }
  expect(await leave(ada)).toBeUndefined();
  // The charges of 6,385 haven't gone back yet, so 1,000 would be within the limit. It is refused
  // because the client has left.
  await expect(refund(2, 1_000)).rejects.toThrow('Nobody is left to pay');
  await checkBills(tailor);
});
