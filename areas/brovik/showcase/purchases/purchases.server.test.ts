/*
 * Plays two market sales from end to end, with a buyer and a seller on phones of their own. The
 * first follows a fixed-price request through refusals, lost answers and a broken-off acceptance,
 * until its order is deleted. The second goes on through payment, packing, receipt, a problem
 * report, the return and the refund. Steps are taken through the phones' own functions, while
 * table rows and pushes are read directly to compare them with what the phones show. Each step
 * builds on the state left by the one before, so their order matters.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { checkBills, openWallet } from '@/backend/testing/paidWork';
import { onBothRoads } from '@/backend/testing/roads';
import { pushesTo, runDevAction } from '@/backend/testing/server';
import { until, untilSo } from '@/backend/testing/waiting';
import {
  type Business,
  type Client,
  changeAsServer,
  openBusiness,
  openClient,
  rowsOf,
} from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';
import type { Fields } from '@/base/fields';

/**
 * Required inside a function, so the modules load when the phone helper calls it and not when the
 * test file does. Their exports are spread into one object, where a later module would overwrite
 * an equal name from an earlier one.
 */
const loadPhone = () => ({
  ...(require('../listings/market') as typeof import('../listings/market')),
  ...(require('./agreements') as typeof import('./agreements')),
  ...(require('./purchaseRequest') as typeof import('./purchaseRequest')),
  ...(require('../../money/clientCenter') as typeof import('../../money/clientCenter')),
  ...(require('../../money/sendProforma') as typeof import('../../money/sendProforma')),
  ...(require('../../orders/deleteOrder') as typeof import('../../orders/deleteOrder')),
  ...(require('../../orders/orders') as typeof import('../../orders/orders')),
  ...(require('../../policies/policies') as typeof import('../../policies/policies')),
  ...(require('../../proof/caseEvents') as typeof import('../../proof/caseEvents')),
  ...(require('../../proof/cases') as typeof import('../../proof/cases')),
  ...(require('../../proof/eligibility') as typeof import('../../proof/eligibility')),
  ...(require('../../proof/handover') as typeof import('../../proof/handover')),
  ...(require('../../proof/receipts') as typeof import('../../proof/receipts')),
  ...(require('../../proof/returns') as typeof import('../../proof/returns')),
  ...(require('../../requests/acceptance') as typeof import('../../requests/acceptance')),
  ...(require('../../requests/bargains') as typeof import('../../requests/bargains')),
  ...(require('../../requests/jobRequests') as typeof import('../../requests/jobRequests')),
  ...(require('../../workshop/actionCenter') as typeof import('../../workshop/actionCenter')),
  ...(require('../../workspace/frame') as typeof import('../../workspace/frame')),
  ...(require('@/platform/media/imageLibrary') as typeof import('@/platform/media/imageLibrary.memory')),
});

// Phones report refusals here, and whom they can't reach by push.
jest.spyOn(console, 'warn').mockImplementation();
jest.spyOn(console, 'log').mockImplementation();

/**
 * Returns only once the market policy has arrived, so a test never acts on a phone that still
 * lacks it.
 */
async function openMarket(person: Client, mode: 'business' | 'individual') {
  const phone = await openWorkspacePhone(person, mode, loadPhone);
  const { workspace } = phone;
  phone.openTab(workspace, 'marketplace');
  await until(workspace, () => phone.policies.of(workspace).marketPolicy.configured);
  // The same request lies in a different list on each side: incoming for the seller, sent for the
  // buyer.
  const list = mode === 'business' ? 'jobRequests' : 'sentRequests';
  return {
    ...phone,
    alert: () => phone.frame.of(workspace).alert,
    // Reads the current state at each call. The exclamation mark only quiets the type checker:
    // before the first request arrives this is undefined, so tests wait first where that can
    // happen.
    request: () => phone.jobRequests.of(workspace)[list][0]!,
    sale: () => phone.market.of(workspace).marketAgreements[0]!,
  };
}

/**
 * Shared by all tests in this file, so the ids stay apart even if one seller lists twice: the
 * first ends in 1, the next in 2.
 */
let listed = 0;

/**
 * Lists at a fixed price of 200, the amount from which the sums below follow.
 */
async function list(seller: Business, quantity: number) {
  listed += 1;
  return seller.upsertMarketListing({
    ...{ id: `MKT-${seller.id}-${listed}`, sellerUid: seller.id, title: 'Adire Gown', quantity },
    ...{ pricingMode: 'fixed', metadata: { askingPrice: 200 } },
  });
}

onBothRoads(() => {
  test('a sale with a fixed price gets its delivery fee from the seller, and goes on where it broke off', async () => {
    const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
    const buyer = await openMarket(ada, 'individual');
    const listing = await list(folake, 1);
    // Only this copy names the buyer as the seller; the stored listing is untouched and used from
    // here on.
    await buyer.submitPurchaseInterest(buyer.workspace, { ...listing, sellerUid: ada.id });
    expect(buyer.alert()?.title).toBe('Your Listing');
    // The address is still empty, which is what the next press must be stopped for.
    buyer.purchaseChoices.change(buyer.workspace, { deliveryMethod: 'delivery' });
    await buyer.submitPurchaseInterest(buyer.workspace, listing);
    expect(buyer.alert()?.title).toBe('Delivery Address Required');
    // The blanks around the address are there on purpose: the agreement below must hold it without
    // them.
    buyer.purchaseChoices.change(buyer.workspace, { deliveryAddress: ' 14 Herbert Macaulay Way ' });
    // A second press, and an answer that gets lost, make no second request.
    const submit = () => buyer.submitPurchaseInterest(buyer.workspace, listing);
    // Two names in the pattern, a table and a function, so the loss hits whichever way the request
    // is written.
    await losingAnswers(/brovik_job_requests|job-request-create/, () =>
      Promise.all([submit(), submit()]),
    );
    expect(buyer.alert()?.title).toBe('Interest Not Sent');
    // Takes up the request of the presses before. That the seller then finds exactly one shows
    // that nothing was stored twice.
    await submit();
    expect(buyer.alert()?.title).toBe('Purchase Request Sent');

    const seller = await openMarket(folake, 'business');
    const { workspace } = seller;
    await until(workspace, () => seller.jobRequests.of(workspace).jobRequests.length > 0);
    expect(seller.jobRequests.of(workspace).jobRequests).toHaveLength(1);
    // Fetches the request anew at each call, so a repeated acceptance works with what the phone
    // knows by then.
    const accept = () => seller.acceptJobRequest(workspace, seller.request());
    await accept();
    // Delivery was chosen but no fee is set yet, so acceptance stops before an agreement is
    // written, as the empty table confirms.
    expect(seller.alert()?.message).toMatch('agreed delivery fee');
    const sales = (table: string) => rowsOf(folake, table, {});
    expect(await sales('brovik_market_agreements')).toEqual([]);

    seller.editTerms(workspace, seller.request(), { deliveryFee: '15' });
    // Loses the answer to the agreement first and the answer to the order next, so the acceptance
    // breaks off at two different steps and has to be continued each time.
    for (const table of [/brovik_market_agreements/, /brovik_orders/]) {
      await losingAnswers(table, accept);
      expect(seller.alert()?.title).toBe('Accept Failed');
    }
    // As after a restart.
    seller.editTerms(workspace, seller.request(), { deliveryFee: '' });
    // Tries to take the request back to bargaining. The agreement exists by now, so the server
    // must refuse.
    const early = { ...seller.request(), negotiationStatus: 'tailor_proposed', proposalVersion: 1 };
    await expect(folake.upsertBrovikJobRequest(early.id, early)).rejects.toThrow('been concluded');
    // Succeeds although the fee field is empty again: the 15 found below can only come from what
    // was stored before.
    await accept();
    expect(seller.alert()?.title).toBe('Market Agreement Locked');

    // 7.5 % tax and 5 % Vantic on the garment, 3 % DGC on the delivery.
    const [sale, ...others] = await sales('brovik_market_agreements');
    expect(others).toEqual([]);
    // The total is 200 for the garment, 15 tax, 10 and 15 for delivery, plus 0.45 as 3 % of that
    // delivery fee: 240.45.
    expect(sale).toMatchObject({
      ...{ total_amount: 240.45, delivery_fee: 15, delivery_address: '14 Herbert Macaulay Way' },
      ...{ proposal_version: 1, payment_status: 'unpaid' },
    });
    // Matching against an array also checks its length, so this proves there is a single order in
    // spite of the lost answers.
    expect(await sales('brovik_orders')).toMatchObject([
      { total_amount: 240.45, client_uid: ada.id, client_id: null, status: 'pending' },
    ]);
    expect(await sales('brovik_invoices')).toMatchObject([{ id: sale?.pi_id, total: 240.45 }]);
    expect(seller.frame.of(workspace).proformaPreview).toBe(sale?.pi_id);

    // Nobody has paid. Without its order, the sale is off, and the buyer may ask again.
    const [order] = seller.orders.of(workspace).orders;
    await folake.deleteBrovikOrder(order!.id);
    expect(await sales('brovik_market_agreements')).toEqual([]);
    await until(buyer.workspace, () => buyer.request().workflowStage === 'rejected');
    const news = async () => (await pushesTo(ada))[0];
    // The push may come later than the change of the request, so it is waited for separately.
    await untilSo(async () => (await news())?.title === 'Market Sale Cancelled');
    expect(await news()).toMatchObject({ requestId: sale?.request_id });
  });

  test('a sold garment is paid for, packed, sent and received, and can come back into the stock', async () => {
    const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
    await openWallet(ada, 1000);
    const { id: listingId, ...listing } = await list(folake, 1);
    const seller = await openMarket(folake, 'business');
    const buyer = await openMarket(ada, 'individual');
    await buyer.submitPurchaseInterest(buyer.workspace, { ...listing, id: listingId });
    // The seller's two phones accept at once.
    const sellers = [seller, await openMarket(folake, 'business')];
    // Both phones must report success, yet the seller may end up with one invoice only, which is
    // checked next.
    await Promise.all(
      sellers.map(async (phone) => {
        // This phone may not have received the request yet, and accepting needs one.
        await until(phone.workspace, () => phone.request() !== undefined);
        await phone.acceptJobRequest(phone.workspace, phone.request());
        expect(phone.alert()?.title).toBe('Market Agreement Locked');
      }),
    );
    const [invoice, ...others] = await folake.listBusinessProformaInvoices(folake.id);
    expect(others).toEqual([]);
    await seller.sendProformaInApp(seller.workspace, invoice!);
    expect(seller.alert()?.title).toBe('PI Sent');

    // Allows for a sale that hasn't reached the phone, which counts as not there yet.
    const see = (phone: typeof buyer, status: string) =>
      until(phone.workspace, () => phone.sale()?.fulfilmentStatus === status);
    await see(seller, 'awaiting_payment');
    await seller.setMarketFulfilment(seller.workspace, seller.sale(), 'packaged');
    // Nothing has been paid at this point, so packing is refused.
    expect(seller.alert()?.message).toMatch('only by the T/B after full Cofra payment');
    const [request] = await rowsOf(ada, 'cofra_requests', {});
    // Makes a database error fail the test; without it the error would only sit unread in the
    // result.
    const ask = (name: string, given: Fields) => ada.client.rpc(name, given).throwOnError();
    const p_reference = request?.cofra_reference;
    // In hundredths: 200 for the garment, 15 tax and 10, with no delivery since the buyer picks it
    // up, make 225.00. The PIN is confirmed before the payment under the same reference.
    await ask('cofra_confirm_pin', { p_reference, p_amount: 225_00, p_pin: '1234' });
    await ask('cofra_pay_brovik_receivable', {
      p_client_uid: ada.id,
      p_cofra_reference: p_reference,
    });
    const stock = async () =>
      (await rowsOf(folake, 'brovik_market_listings', { id: listingId }))[0]?.quantity;
    // The listing had a quantity of 1, and the sale has used it up.
    expect(await stock()).toBe(0);

    await see(seller, 'paid');
    const film = { uri: 'data:video/mp4;base64,QSBmaWxt', mime: 'video/mp4', name: '', size: 6 };
    await seller.setMarketFulfilment(seller.workspace, seller.sale(), 'packaged');
    // Payment alone isn't enough: packing is refused until a film of it is recorded.
    expect(seller.alert()?.title).toBe('Packaging Evidence Required');
    seller.nextPicks.push(film);
    await seller.recordPackagingEvidence(seller.workspace, 'market', seller.sale());
    // The evidence has to show up in the phone's copy of the sale, since that copy is handed over
    // in the next step.
    await until(seller.workspace, () => Boolean(seller.sale().packagingEvidenceId));
    await seller.setMarketFulfilment(seller.workspace, seller.sale(), 'packaged');
    await seller.setMarketFulfilment(seller.workspace, seller.sale(), 'in_transit');
    // Kept from before the delivery, to be written back later as an outdated copy.
    const [old] = await folake.listBrovikOrders(folake.id);

    await see(buyer, 'in_transit');
    buyer.nextPicks.push(film);
    await buyer.recordReceiptEvidence(buyer.workspace, 'market', buyer.sale());
    expect(await buyer.confirmReceipt(buyer.workspace, 'market', buyer.sale())).toBe(true);
    await see(buyer, 'delivered');
    // Both sides' orders follow the sale, also when the seller's phone writes an old copy.
    await folake.upsertOrder(old!);
    expect(await ada.listOrdersForClient(ada.id)).toMatchObject([
      { status: 'delivered', fulfilmentStatus: 'delivered', paymentStatus: 'paid' },
    ]);

    await buyer.openProblemReport(buyer.workspace, 'market', buyer.sale());
    const problem = {
      reason: 'wrong_size',
      outcome: 'return_for_refund',
      description: 'Too small',
    };
    // Other problems had to be reported by yesterday, but a garment can still be given back.
    const yesterday = new Date(Date.now() - 86_400_000).toISOString();
    // Moves the deadline 24 hours into the past, 86,400,000 milliseconds, instead of waiting for
    // it to run out.
    await changeAsServer(folake, 'brovik_market_agreements', buyer.sale().id, {
      dispute_eligibility_expires_at: yesterday,
    });
    await buyer.createDisputeCase(buyer.workspace, problem);
    const { openCaseId } = buyer.cases.of(buyer.workspace);

    // The seller's Action Center leads to the case.
    await seller.workspace.refresh();
    // Finds the case among the other action items by an id that it shares with a case event.
    const complaint = seller.actionItemsOf(seller.workspace).find(({ id }) => {
      const { events } = seller.caseEvents.of(seller.workspace);
      return events.some((event) => event.id === id);
    });
    seller.openActionItem(seller.workspace, complaint!);
    expect(seller.cases.of(seller.workspace).openCaseId).toBe(openCaseId);
    seller.typeCaseMessage(seller.workspace, openCaseId, 'Send it back, please');
    await seller.sendDisputeCaseMessage(seller.workspace, openCaseId);
    const words = () => buyer.cases.of(buyer.workspace).thread?.messages.map(({ body }) => body);
    buyer.reloadCase(buyer.workspace);
    await until(buyer.workspace, () => words()?.length === 2);
    // The description in the report opens the conversation as its first message.
    expect(words()).toEqual(['Too small', 'Send it back, please']);
    await runDevAction('tailoring-cases/approveReturn', openCaseId);
    // Refreshes before looking, because each step changes the return and the next one should start
    // from its current state.
    const returned = async (phone: typeof buyer) => {
      await phone.workspace.refresh();
      const found = phone.returns.of(phone.workspace).activeReturns;
      return phone.findActiveReturn(found, 'market', phone.sale().id)!;
    };
    buyer.nextPicks.push(film);
    await buyer.recordReturnEvidence(buyer.workspace, await returned(buyer));
    await buyer.dispatchReturn(buyer.workspace, await returned(buyer));
    seller.nextPicks.push(film);
    const back = await returned(seller);
    await seller.recordReturnEvidence(seller.workspace, back, 'tb_return_opening');
    seller.editInspection(seller.workspace, back.id, {
      packagingCondition: 'Good',
      itemCondition: 'As it was sent',
    });
    await seller.submitInspectionForm(seller.workspace, back);
    // The same decision twice: the stock must end at 1, not 2.
    for (const action of ['return_to_inventory', 'return_to_inventory']) {
      await seller.applyReturnedInventoryDecision(seller.workspace, back, action);
    }
    expect(await stock()).toBe(1);
    // The garment's price comes back, the charges don't.
    await runDevAction('tailoring-cases/refund', `${openCaseId}/1`, '200');
    // 1000 less the 225 paid is 775, and the 200 refunded make 975, here in hundredths.
    expect(await rowsOf(ada, 'cofra_wallets', {})).toMatchObject([{ balance: 975_00 }]);
    expect(await rowsOf(ada, 'brovik_returns', {})).toMatchObject([
      { financial_action_id: expect.stringMatching(/^\d+$/) },
    ]);
    await until(buyer.workspace, () => buyer.sale().paymentStatus === 'refunded');
    // The refund changes the payment status only; the garment still counts as delivered.
    expect(buyer.sale().fulfilmentStatus).toBe('delivered');
    expect(await stock()).toBe(1);
    await checkBills(folake);

    // Both can still read what was decided.
    await runDevAction('tailoring-cases/resolve', openCaseId);
    await seller.refreshTransactionEligibility(seller.workspace, 'market', seller.sale().id);
    const { reportedCases } = seller.eligibility.of(seller.workspace);
    // One sale with one case, which is closed but still listed.
    expect(Object.values(reportedCases)).toMatchObject([[{ id: openCaseId, isOpen: false }]]);
  });
});
