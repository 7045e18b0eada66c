/*
 * Tests the way of money from a client's wallet through held payments to a business and out to a
 * bank account. They run against a real server and often send two requests at once, as two phones
 * would. Most go through the same steps: open a wallet, agree on an order, send its invoice,
 * confirm the amount with the PIN, pay. Refusals are recognised by their words. Folake's business
 * and the finance person are shared by the tests, so the final check covers what they have left
 * behind together.
 */
import { randomUUID } from 'node:crypto';

import type { Fields } from '@/base/fields';
import { crossing } from '../../testing/crossing';
import {
  agreeOnOrder,
  checkBills,
  openWallet,
  sendInvoice,
  writeInvoice,
} from '../../testing/paidWork';
import {
  askApi,
  createHostedClient,
  type Person,
  runDevAction,
  signUpPerson,
} from '../../testing/server';
import {
  type Business,
  type Client,
  changeAsServer,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '../../testing/workshops';

/**
 * Tests that compare a business's whole balance or list open one of their own, as this one
 * collects the orders of several tests.
 */
let folake: Business;
let finance: Person;

beforeAll(async () => {
  [folake, finance] = [await openBusiness('Folake Couture'), await signUpPerson('Finance')];
  // The role comes before the tests because `decide` and `review` act as this person.
  await runDevAction('staff/setRoles', finance.id, 'super_admin');
});

// Whatever the tests have done, no kobo may have appeared or vanished.
afterAll(async () => {
  const { data } = await createHostedClient().rpc('check_ledger').throwOnError();
  // Everything that one account gains another has to lose, so the sum is 0, whatever the amounts
  // were.
  expect(data).toEqual({ sum: 0, wrong: 0 });
  await checkBills(folake);
});

/**
 * A client who has shaken hands with Folake and has the given naira in the wallet.
 */
async function openPayer(naira: number): Promise<Client> {
  const ada = await openClient('Ada Obi');
  await shakeHands(ada, folake);
  await openWallet(ada, naira);
  return ada;
}

/** The answer, or the words of the refusal. */
async function run({ client }: Person, name: string, given: Fields) {
  // Refusals come back as values instead of being thrown, so that tests can send requests in
  // parallel and compare what became of them.
  const { data, error } = await client.rpc(name, given);
  return error?.message ?? data;
}

/**
 * A confirmation holds for one reference and one amount. Takes naira and sends kobo.
 */
const confirm = (person: Person, reference: string, naira: number, pin = '1234') =>
  run(person, 'cofra_confirm_pin', {
    p_pin: pin,
    p_reference: reference,
    p_amount: naira * 100,
  });

const pay = (person: Person, reference: string) =>
  run(person, 'cofra_pay_brovik_receivable', {
    p_client_uid: person.id,
    p_cofra_reference: reference,
  });

const walletOf = async ({ token }: Person) => (await askApi('/wallet', { token })).reply;
const fundsOf = (person: Person) =>
  run(person, 'cofra_brovik_list_my_funds', { p_session_token: person.token });

const askForShare = (person: Person, reference: string) =>
  run(person, 'cofra_brovik_create_my_governed_request', {
    p_session_token: person.token,
    p_cofra_reference: reference,
  });

/**
 * Settling has to follow approving, and the tests keep that order.
 */
const decide = (action: string, request: string) =>
  run(finance, 'cofra_transition_withdrawal', {
    p_request_id: request,
    p_action: action,
    p_actor_uid: finance.id,
    p_reason: 'A test',
    p_settlement_reference: '',
  });

/**
 * Returns undefined if the account is gone, otherwise the words of the refusal.
 */
async function deleteAccount({ token }: Person) {
  const { reply } = await askApi('/push/account/delete', { token, body: { confirm: true } });
  return reply.error;
}

/**
 * The PIN is confirmed for the id of the request. Tests pass an id to repeat a request; without
 * one, each call is a new withdrawal.
 */
async function withdraw(person: Person, naira: number, account: string, id: string = randomUUID()) {
  await confirm(person, id, naira);
  const given = { p_id: id, p_account: account, p_amount: naira * 100 };
  return run(person, 'cofra_request_withdrawal', given);
}

const ok = { ok: true };

test('two phones pay an invoice at once: it is paid once, and everybody hears of it', async () => {
  const ada = await openPayer(100_000);
  const order = await agreeOnOrder(ada, folake);
  // The phone claims that ₦1 is due and paid. The server has to put its own figures in place of
  // these, as the check below shows.
  const request = { piId: `PI-${order.id}`, totalAmount: 1, balance: 1, status: 'paid' };
  // One by one, as phones of other makes send it.
  const [reference, bill] = ['VURE-PF-20270103-ABCDEF', { invoice_id: request.piId }];
  const payload = { ...bill, order_id: order.id, total: 1 };
  await run(folake, 'cofra_upsert_brovik_receivable', {
    p_reference: reference,
    p_payload: payload,
  });
  const sent = { status: 'sent_awaiting_payment' };
  await folake.client.from('cofra_receivables').update(sent).match(bill).throwOnError();
  await writeInvoice(folake, order.id, { delivery_status: 'sent', client_visible: true });
  // The id is wrong on purpose: the server stores the row under one made from the invoice.
  const requestRow = { id: 'CFR-other', client_uid: ada.id, tailor_uid: folake.id };
  await folake.client
    .from('cofra_requests')
    .insert({ ...requestRow, pi_id: request.piId, metadata: request })
    .throwOnError();
  expect(await rowsOf(ada, 'cofra_requests', { client_uid: ada.id })).toMatchObject([
    { id: `CFR-${request.piId}`, amount: 89_385, balance: 89_385, status: 'pending' },
  ]);

  // Without a confirmed PIN nothing is paid, even with enough money in the wallet.
  expect(await pay(ada, reference)).toMatch('with your PIN');
  await confirm(ada, reference, 89_385);
  const paid = { ok: true, amount: 89_385, cofraReference: reference };
  // Both phones get the same success, so neither shows an error for a payment that went through.
  // The next balance proves that the money left once.
  expect(await Promise.all([pay(ada, reference), pay(ada, reference)])).toEqual([paid, paid]);
  // The business knows the reference, but the invoice is addressed to the client.
  expect(await pay(folake, reference)).toMatch('no invoice with this reference for you');
  // 100,000 - 89,385 = 10,615 naira. The last two digits after the underscore are the kobo.
  expect(await walletOf(ada)).toMatchObject({ balance: 10_615_00 });

  expect(await ada.getOrder(order.id)).toMatchObject({ balance: 0, paymentStatus: 'paid' });
  expect(await rowsOf(ada, 'cofra_requests', { client_uid: ada.id })).toMatchObject([
    { status: 'paid', balance: 0, metadata: { lifecycleStatus: 'paid_funds_governed' } },
  ]);
  expect(await ada.listClientOfficialInvoices(ada.id)).toMatchObject([
    { totalAmount: 89_385, balance: 0, status: 'paid', createdAt: expect.any(Number) },
  ]);
  // Both sides have to see the same receipt, each through their own list.
  const receipt = { paidAmount: 89_385, status: 'completed', piId: request.piId };
  expect(await folake.listBrovikBusinessReceipts(folake.id)).toMatchObject([receipt]);
  expect(await ada.listWalletReceipts(ada.id)).toMatchObject([receipt]);
  // Sending a paid invoice again opens nothing.
  await sendInvoice(folake, order);
  // Paying again repeats the first answer and takes nothing.
  expect(await pay(ada, reference)).toEqual(paid);
  expect(await walletOf(ada)).toMatchObject({ invoices: [{ balance: 0 }] });
});

test('an early share and the rest reach the business once each', async () => {
  // Exactly the price of the order, so the wallet is empty after paying. Otherwise the client's
  // account couldn't be deleted at the end.
  const ada = await openPayer(89_385);
  // Her own business, as the balances below are compared in full.
  const bola = await openBusiness('Bola Bespoke');
  await shakeHands(ada, bola);
  const order = await agreeOnOrder(ada, bola);
  const reference = await sendInvoice(bola, order);
  await confirm(ada, reference, 89_385);
  await pay(ada, reference);

  // The money is still held for one of the two.
  for (const side of [ada, bola]) expect(await deleteAccount(side)).toMatch('still holds ₦83,000');

  // Of the 89,385 paid, 83,000 go to the business, 60,500 of them early on request. That leaves
  // 22,500 for the receipt.
  const release = { total_tailor_amount: 83_000, initial_access_amount: 60_500 };
  expect(await fundsOf(bola)).toMatchObject({ releases: [release], withdrawalRequests: [] });
  const [first, second] = await Promise.all([1, 2].map(() => askForShare(bola, reference)));
  expect(first).toMatchObject({ requested_amount: 60_500, request_state: 'pending' });
  // The second request finds the first one open and returns it, so the share can't be approved
  // twice.
  expect(second).toEqual(first);
  expect(await decide('reject', first.id)).toEqual(ok);
  // After a rejection the business may ask anew.
  const { id } = await askForShare(bola, reference);
  // The elements of an array are evaluated in order, so the approval is done before the settlement
  // starts.
  expect([await decide('approve', id), await decide('settle', id)]).toEqual([ok, ok]);
  expect(await walletOf(bola)).toMatchObject({ balance: 60_500_00 });

  const confirmReceipt = () => bola.client.rpc('release_as_server', { p_job: order.id });
  // Two confirmations at once add the remaining 22,500 once: 60,500 + 22,500 = 83,000.
  await Promise.all([confirmReceipt().throwOnError(), confirmReceipt().throwOnError()]);
  expect(await walletOf(bola)).toMatchObject({ balance: 83_000_00 });
  expect(await fundsOf(bola)).toMatchObject({
    releases: [{ wallet_transfer_state: 'transferred', approved_wallet_amount: 83_000 }],
  });
  expect(await askForShare(bola, reference)).toMatch('Nothing of this payment');

  // The business keeps its books.
  expect(await deleteAccount(ada)).toBeUndefined();
  expect(await bola.getOrder(order.id)).toMatchObject({ paymentStatus: 'paid' });
  expect(await bola.listBrovikBusinessReceipts(bola.id)).toMatchObject([{ paidAmount: 89_385 }]);
  // The order can still be edited although its client no longer exists.
  await bola.upsertOrder({ ...order, description: 'She has left.' });
  expect(await bola.listBrovikOrders(bola.id)).toMatchObject([{ description: 'She has left.' }]);
  await checkBills(bola);
});

test('a receipt settles an open request, and a refund returns what is still held', async () => {
  // Enough for two orders of 89,385. One is released by its receipt, the other stays held and is
  // refunded.
  const ada = await openPayer(200_000);
  const references: string[] = [];
  const requests: string[] = [];
  for (const step of ['receipt', 'refund']) {
    const order = await agreeOnOrder(ada, folake, { serialNo: `BM-${step}` });
    const reference = await sendInvoice(folake, order);
    await confirm(ada, reference, 89_385);
    await pay(ada, reference);
    // Asked for before the money is released or refunded, so that both find an open request.
    requests.push((await askForShare(folake, reference)).id);
    references.push(reference);
    // The second payment has to stay held, so this round ends before the release.
    if (step === 'refund') break;
    const release = () =>
      run(ada, 'cofra_brovik_3i_govern_release', {
        ...{ p_cofra_reference: order.id, p_approved_by_uid: ada.id },
        ...{ p_policy_snapshot: {}, p_metadata: { orderId: order.id } },
      });
    // The client's own call isn't enough: the order has to say that the receipt is confirmed.
    expect(await release()).toMatch('when you have confirmed the receipt');
    const received = {
      ...{ receipt_confirmed_at: '2027-01-01T10:00:00Z', received_by: ada.id },
      received_total: 89_385,
    };
    await changeAsServer(folake, 'brovik_orders', order.id, received);
    expect(await release()).toEqual(ok);
  }
  // The release has already paid out this share. Approving it now would pay it a second time.
  expect(await decide('approve', requests[0] ?? '')).toMatch('is settled');
  const [row] = await rowsOf(ada, 'cofra_receivables', { cofra_reference: references[1] });
  // The key is the payment's id with an addition after the slash, as the panel builds it. The
  // amount is typed in naira.
  await runDevAction('heldMoney/refund', `${String(row?.id)}/1`, '83000');
  expect(await decide('approve', requests[1] ?? '')).toMatch('is rejected');
  // 200,000 - 178,770 + 83,000 = 104,230 naira: the refund returns what was held, not the full
  // price.
  expect(await walletOf(ada)).toMatchObject({ balance: (200_000 - 2 * 89_385 + 83_000) * 100 });
});

test('what is due follows the order, and a payment of another amount is refused', async () => {
  const ada = await openPayer(100_000);
  const order = await agreeOnOrder(ada, folake);
  const reference = await sendInvoice(folake, order);
  await confirm(ada, reference, 89_385);
  // The deposit lowers what is due to 89,385 - 9,385 = 80,000, after the PIN was confirmed for the
  // old amount.
  await folake.upsertOrder({ ...order, depositPaid: 9_385, paidAmount: 9_385 });
  // The client has agreed to 89,385, so even a lower amount needs a new confirmation.
  expect(await pay(ada, reference)).toMatch('changed to ₦80,000');
  await confirm(ada, reference, 80_000);
  expect(await pay(ada, reference)).toMatchObject({ amount: 80_000 });

  const unpaid = await agreeOnOrder(ada, folake);
  const second = await sendInvoice(folake, unpaid);
  await confirm(ada, second, 89_385);
  // 100,000 - 80,000 leaves 20,000, too little for the second order.
  expect(await pay(ada, second)).toMatch('not enough money in your wallet. You have ₦20,000');
  // Deleting the order takes its invoice back, and the reference can't be paid from then on.
  await folake.deleteBrovikOrder(unpaid.id);
  expect(await pay(ada, second)).toMatch('have to be paid any more');

  const musa = await openBusiness('Arewa Stitches');
  const payload = { invoice_id: `PI-${order.id}`, order_id: order.id };
  const register = (person: Person, more: Fields) =>
    run(person, 'cofra_upsert_brovik_receivable', {
      p_reference: reference,
      p_payload: { ...payload, ...more },
    });
  // Another business learns nothing about the order, not even that it exists.
  expect(await register(musa, {})).toMatch('order of this invoice does not exist');
  // A reference stays with its invoice and can't be moved to a new one.
  expect(await register(folake, { invoice_id: 'PI-new' })).toMatch('belongs to another record');
  expect(await register(folake, { currency: 'USD' })).toMatch('naira only');

  await shakeHands(ada, musa);
  const last = await sendInvoice(musa, await agreeOnOrder(ada, musa));
  // The new invoice comes first. The empty object matches whatever the older one contains, but the
  // length has to be two.
  expect(await walletOf(ada)).toMatchObject({ invoices: [{ reference: last }, {}] });
  // Unlike Bola's, this account holds no client's money, so it can go. Its unpaid invoice goes
  // with it.
  expect(await deleteAccount(musa)).toBeUndefined();
  expect(await pay(ada, last)).toMatch('have to be paid any more');
  // Musa can no longer sign in, so the client's session reads the bills under Musa's id.
  await checkBills({ ...ada, id: musa.id });
});

test('two buyers pay for the last piece at once: one gets it, the other keeps the money', async () => {
  const buyers = await Promise.all([openPayer(1_000), openPayer(1_000)]);
  const musa = { ...(await openClient('Musa Danjuma')), shopId: '' };
  // One piece for two buyers: both get an order and an invoice, and the payment decides.
  const listing = { id: `MKT-${musa.id}`, sellerUid: musa.id, title: 'Gown', quantity: 1 };
  const price = { pricingMode: 'fixed', askingPrice: 200 };
  await musa.upsertMarketListing({ ...listing, metadata: price });
  const references: string[] = [];
  for (const { id, upsertBrovikJobRequest } of buyers) {
    const wish = { requestKind: 'market_purchase', marketListingId: listing.id };
    await upsertBrovikJobRequest(`MREQ-${id}`, { senderUid: id, receiverUid: musa.id, ...wish });
    const parties = { seller_uid: musa.id, buyer_uid: id, listing_id: listing.id };
    const sale = { id: `MAG-${id}`, request_id: `MREQ-${id}`, ...parties };
    // The row is read back because the server sets the amount: the insert names none, and the
    // order below has to agree with it.
    const { data } = await musa.client
      .from('brovik_market_agreements')
      .insert(sale)
      .select()
      .single()
      .throwOnError();
    const total = { totalAmount: data.total_amount, balance: data.total_amount, paidAmount: 0 };
    const sides = { businessUid: musa.id, clientUid: id };
    const order = { ...sides, ...total, marketAgreementId: sale.id };
    references.push(await sendInvoice(musa, await musa.upsertBrovikOrder(`BM-MKT-${id}`, order)));
  }
  const answers = await Promise.all(
    buyers.map(async (buyer, index) => {
      // Each buyer confirms what their own wallet shows. It's in kobo, and `confirm` expects
      // naira.
      const { invoices } = (await walletOf(buyer)) as { invoices: { balance: number }[] };
      const reference = references[index] ?? '';
      await confirm(buyer, reference, (invoices[0]?.balance ?? 0) / 100);
      return pay(buyer, reference);
    }),
  );
  // Either buyer may be the faster one, so the test looks for one success and one refusal without
  // saying whose.
  expect(answers).toContainEqual(expect.objectContaining(ok));
  expect(answers).toContainEqual(expect.stringContaining('have to be paid any more'));
  const balances = await Promise.all(buyers.map(async (buyer) => (await walletOf(buyer)).balance));
  // The slower buyer still has the full ₦1,000.
  expect(balances).toContain(1_000_00);
  await checkBills(musa);
  const wallets = await Promise.all(buyers.map(walletOf));
  const invoices = wallets.map((wallet) => (wallet.invoices as Fields[])[0]);
  expect(invoices.map((invoice) => invoice?.state).sort()).toEqual(['paid', 'sold']);
  // Musa has no business profile.
  expect(invoices).toContainEqual(expect.objectContaining({ business: 'Musa Danjuma' }));
  // Another piece opens the second one's bill again.
  await musa.upsertMarketListing({ ...listing, quantity: 1 });
  await checkBills(musa);
  // The one with the full balance is the one who went without.
  const last = balances.indexOf(1_000_00);
  // No new PIN is needed, as the refused payment hasn't used up the confirmation.
  expect(await pay(buyers[last] as Client, references[last] ?? '')).toMatchObject(ok);
});

test('two phones withdraw at once: only what is there goes, and a rejection returns it', async () => {
  const ada = await signUpPerson('Ada Obi');
  const account = await openWallet(ada, 10_000);
  // Each has an id of its own, so they are two withdrawals of ₦9,000 from ₦10,000, not a
  // repetition.
  const answers = await Promise.all([1, 2].map(() => withdraw(ada, 9_000, account)));
  expect(answers).toContainEqual(ok);
  expect(answers).toContainEqual(expect.stringContaining('not enough money'));
  const [request] = await rowsOf(finance, 'cofra_payout_requests', { uid: ada.id });
  expect(request).toMatchObject({ bank_account_id: 'Zuma Bank 0123456789' });

  const id = String(request?.id);
  // The same id again is a repetition. It succeeds without taking more, though too little is left
  // for another ₦9,000.
  expect(await withdraw(ada, 9_000, account, id)).toEqual(ok);
  // An id stands for one amount, so a different one is refused instead of being ignored.
  expect(await withdraw(ada, 900, account, id)).toMatch('already asked for ₦9,000');
  expect(await decide('reject', id)).toEqual(ok);
  // Back to the full ₦10,000, including whatever the withdrawal cost.
  expect(await walletOf(ada)).toMatchObject({ balance: 10_000_00 });
  // The withdrawal costs as much as is asked for, so nothing would arrive.
  expect(await withdraw(ada, 50, account)).toMatch('costs ₦50');

  // Before they are asked whether they are sure, too.
  const { reply } = await askApi('/push/account/open-affairs', { token: ada.token });
  expect(reply.error).toMatch('₦10,000');
  expect(await deleteAccount(ada)).toMatch('₦10,000');
  // Deleting the row directly, past the API, has to meet the same refusal.
  const { error } = await ada.client.from('ov_users').delete().eq('id', ada.id);
  expect(error?.message).toMatch('₦10,000');
});

test('money leaves only to accounts that the bank or the staff know as this person’s', async () => {
  const ada = await signUpPerson('Ada Obi');
  const own = await openWallet(ada, 10_000);
  // Returns the id of the account, which is the old one if the number is already known.
  const add = async (number: string, { token } = ada) => {
    const { reply } = await askApi('/wallet/accounts', {
      token,
      body: { bank: 'Zuma Bank', number },
    });
    return (reply.account as Fields).id as string;
  };
  // The decision names the account that the staff have seen, so that it can't cover one added
  // since.
  const review = async (status: string, seen: string, { id } = ada) => {
    const decision = { commandCenterStatus: status, decidedAccountId: seen };
    const profiles = finance.client.from('wallet_verification_profiles');
    const { error } = await profiles.update(decision).eq('id', id);
    return error?.message;
  };
  const foreign = await add('0123456780');
  expect(await withdraw(ada, 1_000, foreign)).toMatch('under another name');
  // A new name in the profile makes nobody the owner of an account.
  await ada.client.from('ov_users').update({ display_name: 'Somebody Else' }).eq('id', ada.id);
  expect(await add('0123456780')).toBe(foreign);
  expect(await withdraw(ada, 1_000, foreign)).toMatch('under another name');

  const later = await add('1123456780');
  // The newer account was added after the one named here, so the decision rests on an outdated
  // view.
  expect(await review('approved', foreign)).toMatch('has changed since');
  expect(await review('approved', later)).toBeUndefined();
  // The approval covers the account that was named, not others of the same person.
  expect(await withdraw(ada, 1_000, foreign)).toMatch('under another name');
  // Stays open while the verification changes, for the check at the end.
  const waiting = randomUUID();
  expect(await withdraw(ada, 1_000, later, waiting)).toEqual(ok);

  expect(await review('rejected', later)).toBeUndefined();
  // A rejection blocks even the account that the bank knew as hers.
  expect(await withdraw(ada, 1_000, own)).toMatch('has verified who owns this wallet');
  await ada.client.from('ov_users').update({ display_name: 'Ada Obi' }).eq('id', ada.id);
  // Adding the account again, under the old name, makes it usable once more.
  expect(await add('0123456789')).toBe(own);
  expect(await withdraw(ada, 1_000, own)).toEqual(ok);
  expect(await withdraw(ada, 1_000, later)).toMatch('under another name');
  expect(await decide('approve', waiting)).toEqual(ok);
  // The account is checked again before money leaves. The request was valid when made, but its
  // account has since lost its approval.
  expect(await decide('settle', waiting)).toMatch('has not accepted the bank account');

  // The same number under a second person: the staff can't approve it for both.
  expect(await review('approved', await add('0123456780', finance), finance)).toMatch(
    'Somebody else',
  );
});

test('a bank that writes names without accents knows its customer', async () => {
  const ola = await signUpPerson('Ọlá Adébáyọ̀');
  // The first holder has the same words in another order and without accents, the second differs
  // in one letter.
  for (const [holder, isUsable] of Object.entries({ 'ADEBAYO OLA': true, 'ADEBAYO OLU': false })) {
    await runDevAction('wallet/checkAccount', ola.id, holder);
    expect(await walletOf(ola)).toMatchObject({ accounts: [{ holder, isUsable }] });
  }
});

test('a PIN can be guessed five times, even all at once, and only a sign-in replaces it', async () => {
  const ada = await signUpPerson('Ada Obi');
  await openWallet(ada, 0);
  const guesses = ['0000', '0001', '0002', '0003', '0004', '0005', '0006'];
  const answers = await Promise.all(guesses.map((pin) => confirm(ada, 'any', 1, pin)));
  // The first four wrong guesses are answered "wrong". The fifth locks the PIN, so it and the last
  // two are answered "locked". Sorted, as the order in which they arrive is open.
  expect(answers.map(({ result }) => result).sort()).toEqual([
    ...['locked', 'locked', 'locked', 'wrong', 'wrong', 'wrong', 'wrong'],
  ]);
  // This is the right PIN: once locked, it doesn't help either.
  expect(await confirm(ada, 'any', 1)).toMatchObject({ result: 'locked' });
  // Otherwise whoever holds the unlocked phone could replace the PIN instead of guessing it.
  expect(await run(ada, 'cofra_set_pin', { p_pin: '4321' })).toMatch('sign out and in again');

  const bola = await signUpPerson('Bola');
  const chosen = ['1111', '2222'].map((pin) => run(bola, 'cofra_set_pin', { p_pin: pin }));
  // Of two phones that choose a first PIN at once, one is told that there is one already, so the
  // second doesn't quietly overwrite the first.
  expect(await Promise.all(chosen)).toContainEqual(
    expect.stringContaining('You have a PIN already'),
  );
});

test('a deposit that is entered while the invoice is registered counts', async () => {
  // Nothing is paid here, so the wallet can stay empty.
  const ada = await openPayer(0);
  const order = await agreeOnOrder(ada, folake);
  const sql = 'update brovik_orders set deposit_paid = 5000 where id = $1';
  const id = `PI-${order.id}`;
  // The deposit is written by a second connection while the invoice is being registered. Run one
  // after the other, the two wouldn't show whether the registration works with an outdated order.
  await crossing({ by: folake, sql, values: [order.id] }, () =>
    folake.client.rpc('cofra_upsert_brovik_receivable', {
      p_reference: id,
      p_payload: { invoice_id: id, order_id: order.id },
    }),
  );
  const [due] = await rowsOf(folake, 'cofra_receivables', { order_id: order.id });
  // 89,385 - 5,000 = 84,385. A lost deposit would leave the full total due.
  expect(due).toMatchObject({ total: 89_385, paid_amount: 5000, balance: 84_385 });
});
