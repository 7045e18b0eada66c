/*
 * Takes an invoice from its order to payment and beyond, acting through the modules that a phone
 * runs and reading the results from workspace state. One path has a client without an account,
 * whose payment is taken by hand and later given back; the other has a client who joins after the
 * order and pays from the wallet. Changes on the server reach a phone with a delay, so steps that
 * depend on them wait with until first. Both tests run under onBothRoads, whose asksService flag
 * changes one expected amount.
 */
import { checkBills, openWallet } from '@/backend/testing/paidWork';
import { onBothRoads } from '@/backend/testing/roads';
import type { Person } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import { openBusiness, openClient, shakeHands } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';
import { receivedFor } from '../records/money/cofraPayments';

/**
 * The requires run when this is called and not when the test file loads, so the modules come from
 * the registry in force at that moment. The spreads make one flat object: if two modules export
 * the same name, the later one wins.
 */
const loadPhone = () => ({
  ...(require('./sendProforma') as typeof import('./sendProforma')),
  ...(require('./clientCenter') as typeof import('./clientCenter')),
  ...(require('./states') as typeof import('./states')),
  ...(require('./documents') as typeof import('./documents')),
  ...(require('./payments') as typeof import('./payments')),
  ...(require('../clients/book/clientBook') as typeof import('../clients/book/clientBook')),
  ...(require('../orders/changeOrder') as typeof import('../orders/changeOrder')),
  ...(require('../orders/orders') as typeof import('../orders/orders')),
  ...(require('../orders/proformas') as typeof import('../orders/proformas')),
  ...(require('../workshop/actionCenter') as typeof import('../workshop/actionCenter')),
  ...(require('../workshop/reports') as typeof import('../workshop/reports')),
  ...(require('../workspace/frame') as typeof import('../workspace/frame')),
});

// Phones report here whom they can't reach by push or chat.
jest.spyOn(console, 'log').mockImplementation();
jest.spyOn(console, 'warn').mockImplementation();

async function openWorkspace(person: Person, mode: 'business' | 'individual') {
  const phone = await openWorkspacePhone(person, mode, loadPhone);
  const { workspace } = phone;
  // A business has four lists to wait for, an individual one. Without the wait, a lookup such as
  // proformaOf could find nothing because its list hasn't arrived yet.
  const loaders =
    mode === 'business'
      ? [phone.ordersLoader, phone.clientBookLoader, phone.proformasLoader, phone.documentsLoader]
      : [phone.clientCenterLoader];
  await until(workspace, () => loaders.every((loader) => loader.hasLoaded(workspace)));
  return phone;
}

onBothRoads((_mark, asksService) => {
  test('a client without an account owes what was handed on to them, until it is paid', async () => {
    const tailor = await openBusiness('Ace Fashion House');
    const order = await tailor.upsertBrovikOrder(`BM-${tailor.id}`, {
      ...{ businessUid: tailor.id, serialNo: 'BM-1', status: 'pending', title: 'Agbada' },
      ...{ subtotal: 40_000, applyVat: true, clientName: 'Musa', clientPhone: '+2348031234567' },
    });
    const { workspace, ...business } = await openWorkspace(tailor, 'business');
    // This and owed are functions so that an expectation reads the state of that moment; an
    // invoice kept in a variable could still show the old total after the price change.
    const invoice = () => business.proformaOf(workspace, `PI-${order.id}`)!;
    const owed = () => business.billingOf(business.proformas.of(workspace).businessProformas);
    // An invoice that hasn't been handed on counts for nothing yet.
    expect(owed()).toMatchObject({ invoiced: 0, outstanding: 0 });
    await business.shareProforma(workspace, invoice());
    // 40,000 with 7.5% VAT: 40,000 + 3,000 = 43,000.
    expect(owed()).toMatchObject({ invoiced: 43_000, outstanding: 43_000 });
    // Sharing this way leaves the delivery status at draft, so that status alone can't decide
    // whether the amount is owed.
    expect(invoice().deliveryStatus).toBe('draft');
    // With a new price, the client has to get it once more.
    await tailor.upsertBrovikOrder(String(order.id), { ...order, subtotal: 60_000 });
    // The phone must know the new price before it shares again, or the invoice could go out with
    // the old total once more.
    await until(workspace, () => business.hasOldTotal(invoice()));
    await business.shareProforma(workspace, invoice());
    expect(business.hasOldTotal(invoice())).toBe(false);
    // Most people pay the rest when they have it.
    for (const status of ['ready', 'delivered']) {
      // The row from the first save is spread again, so the new subtotal has to be repeated or the
      // order would fall back to its first price.
      await tailor.upsertBrovikOrder(String(order.id), { ...order, subtotal: 60_000, status });
    }
    await until(workspace, () => business.orderOf(workspace, order.id)?.status === 'delivered');
    await business.takeBalance(workspace, invoice());
    await until(workspace, () => owed().outstanding === 0);
    // 60,000 + 4,500 VAT = 64,500. No wallet took part, so receivedFor must put the whole sum
    // under outside.
    expect(owed()).toMatchObject({ invoiced: 64_500, paid: 64_500 });
    const paid = business.orderOf(workspace, order.id)!;
    expect(receivedFor(paid)).toEqual({ inCofra: 0, outside: 64_500 });
    // They bring the garment back, and get their money.
    await business.takeBackPayment(workspace, paid);
    // The order still stands when the money goes back, so the whole 64,500 is owed again.
    await until(workspace, () => owed().outstanding === 64_500);
    await checkBills(tailor);
    const step = { type: 'status_changed', title: 'Next step' };
    for (const status of ['in_progress', 'cancelled']) {
      // Read anew in each round, because the first change replaces the order that the second one
      // starts from.
      const job = business.orderOf(workspace, order.id)!;
      expect(await business.changeOrder(workspace, job, { status }, step)).toBe(true);
    }
    // Cancelling ends the debt without another payment.
    await until(workspace, () => owed().outstanding === 0);
    await checkBills(tailor);
  });

  test('a client who joined after the order is invoiced, pays, and nothing opens the invoice again', async () => {
    const [tailor, ada] = [await openBusiness('Ace Fashion House'), await openClient('Ada Obi')];
    // The order names its client but no account, and the fraction in the price would show up
    // rounding on the way from order to receipt.
    const order = await tailor.upsertBrovikOrder(`BM-${tailor.id}`, {
      ...{ businessUid: tailor.id, serialNo: 'BM-1', status: 'pending', title: 'Agbada' },
      ...{ subtotal: 45_000.1, clientName: 'Ada Obi', policySnapshot: { policyVersion: 1 } },
    });
    // The handshake comes after the order, so the account has to be found later: the invoice is
    // expected to carry it as clientUid once it is sent.
    await shakeHands(ada, tailor);

    const business = await openWorkspace(tailor, 'business');
    const client = await openWorkspace(ada, 'individual');
    const { workspace } = business;
    const invoices = () => business.proformas.of(workspace).businessProformas;
    // The alert is cleared first, so the one returned belongs to this sending and not to an
    // earlier one with the same title.
    const send = async () => {
      business.frame.change(workspace, { alert: null });
      await business.sendProformaInApp(workspace, invoices()[0]!);
      return business.frame.of(workspace).alert;
    };
    expect(await send()).toMatchObject({ title: 'PI Sent' });
    expect(invoices()).toMatchObject([{ deliveryStatus: 'sent', clientUid: ada.id }]);

    const received = () => client.clientCenter.of(client.workspace);
    await until(client.workspace, () => received().clientCofraRequests.length === 1);
    const [request] = received().clientCofraRequests;
    expect(request).toMatchObject({ balance: 45_000.1, piId: invoices()[0]?.id });
    expect(invoices()[0]?.viewedAt).toBeNull();
    // Opening the detail page is what marks the invoice as viewed, and the business has to learn
    // of it on its own phone.
    client.frame.change(client.workspace, { clientProformaDetail: request!.piId });
    await until(workspace, () => invoices()[0]?.viewedAt != null);

    await openWallet(ada, 50_000);
    const reference = request!.cofraReference;
    // The amount goes in hundredths: 45,000.1 × 100 = 4,500,010. The PIN is confirmed for the same
    // reference that the payment then names.
    const pin = { p_pin: '1234', p_reference: reference, p_amount: 4_500_010 };
    await ada.client.rpc('cofra_confirm_pin', pin).throwOnError();
    const payment = { p_client_uid: ada.id, p_cofra_reference: reference };
    await ada.client.rpc('cofra_pay_brovik_receivable', payment).throwOnError();

    await until(workspace, () => business.documents.of(workspace).businessReceipts.length === 1);
    await until(workspace, () => business.orderOf(workspace, order.id)?.balance === 0);
    // The phone may have added the payment to its own copy of the order. After a refresh there
    // must still be one payment and 45,000.1 paid, not the sum twice.
    await workspace.refresh();
    expect(business.orderOf(workspace, order.id)).toMatchObject({ paidAmount: 45_000.1 });
    expect(business.orderOf(workspace, order.id)?.cofraPayments).toHaveLength(1);
    const { businessReceipts } = business.documents.of(workspace);
    // Orders are left out, so the figures have to come from the invoice and its receipt.
    const records = { orders: [], proformas: invoices(), receipts: businessReceipts };
    expect(business.reportOf(records, 'this_month')).toMatchObject({
      ...{ invoiced: 45_000.1, outstanding: 0 },
      // The service certifies no receipt.
      collected: asksService ? 0 : 45_000.1,
    });
    await until(workspace, () =>
      business.actionItemsOf(workspace).some(({ type }) => type === 'cofra_payment_received'),
    );
    // The notice for the client isn't one for the business.
    const types = business.actionItemsOf(workspace).map(({ type }) => type);
    expect(types).toEqual(['cofra_payment_received', 'brovik_handshake_request']);

    // A paid invoice can be sent again, but that must not bring its balance back, neither for the
    // business nor, after a refresh, for the client.
    expect(await send()).toMatchObject({ title: 'PI Sent' });
    expect(invoices()).toMatchObject([{ paymentStatus: 'paid', balance: 0 }]);
    await client.workspace.refresh();
    expect(received().clientCofraRequests).toMatchObject([{ status: 'paid', balance: 0 }]);
    expect(received().clientReceipts).toMatchObject([{ paidAmount: 45_000.1 }]);
  });
});
