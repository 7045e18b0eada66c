/*
 * Takes orders through the server from handover to receipt, and on to reported problems, returns
 * and ratings. The tests share one tailor and one client from beforeAll, so what they store adds
 * up from test to test. To bring an order to the stage where a test starts, receiveOrder builds on
 * dispatchOrder, and that on handOver. Database functions are called through ask, which gives
 * their data or the words of their error.
 */
import type { Fields } from '@/base/fields';
import { takeFilm } from '../../../testing/films';
import {
  agreeOnOrder,
  checkBills,
  openWallet,
  payInvoice,
  sendInvoice,
} from '../../../testing/paidWork';
import { type Person, pushesTo, runDevAction } from '../../../testing/server';
import { untilSo } from '../../../testing/waiting';
import {
  type Business,
  type Client,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '../../../testing/workshops';

let folake: Business;
let ada: Client;

beforeAll(async () => {
  [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
});

const film = (person: Person, { id }: Fields, kind: string, more = {}) =>
  takeFilm(person, kind, { order_id: id, ...more });

/**
 * A refusal comes back as its message and isn't thrown, so tests use toMatch for a refusal and
 * toMatchObject for a result. A call whose answer isn't looked at can fail unnoticed until a later
 * check.
 */
const ask = async ({ client }: Person, name: string, given: Fields) => {
  const { data, error } = await client.rpc(name, given);
  return error?.message ?? data;
};

/**
 * The tailor's packaging film has to be taken first, since the server refuses "dispatched" without
 * one.
 */
async function handOver(order: Fields): Promise<Fields> {
  const packagingEvidenceId = await film(folake, order, 'tb_original_packaging_video');
  return folake.upsertOrder({ ...order, packagingEvidenceId, handoverStatus: 'dispatched' });
}

async function dispatchOrder(): Promise<Fields> {
  const order = await agreeOnOrder(ada, folake);
  const ready = await folake.upsertOrder({ ...order, status: 'ready' });
  return handOver(ready);
}

/**
 * The time sent is long past, which lets a test see that the server keeps its own time and not the
 * phone's.
 */
const confirm = (person: Person, { id }: Fields, p_evidence_id: string) =>
  ask(person, 'brovik_confirm_order_receipt', {
    ...{ p_order_id: id, p_evidence_id, p_receipt_at: '2020-01-01T00:00:00Z' },
  });

/**
 * The order given back is the copy from before the receipt, so its status is out of date; the
 * tests use it for its id.
 */
async function receiveOrder(): Promise<Fields> {
  const order = await dispatchOrder();
  await confirm(ada, order, await film(ada, order, 'ic_receipt_opening_video'));
  return order;
}

test('only the client, with an own film of this order, receives it, which pays the tailor once', async () => {
  await openWallet(ada, 100_000);
  const order = await agreeOnOrder(ada, folake);
  const reference = await sendInvoice(folake, order);
  const price = { p_reference: reference, p_amount: 89_385_00 };
  await ask(ada, 'cofra_confirm_pin', { ...price, p_pin: '1234' });
  const payment = { p_client_uid: ada.id, p_cofra_reference: reference };
  expect(await ask(ada, 'cofra_pay_brovik_receivable', payment)).toMatchObject({ ok: true });
  // Filmed before the handover, so that the refusal below is about the handover and not about a
  // missing film.
  const opening = await film(ada, order, 'ic_receipt_opening_video');
  expect(await confirm(ada, order, opening)).toMatch('handed this order over yet');
  const paid = await folake.getOrder(String(order.id));
  const ready = await folake.upsertOrder({ ...paid, status: 'ready' });
  // Ada's receipt film is given as the packaging film here, and it doesn't count as one.
  const unfilmed = { ...ready, packagingEvidenceId: opening, handoverStatus: 'dispatched' };
  await expect(folake.upsertOrder(unfilmed)).rejects.toThrow('packaging video first');
  const dispatched = await handOver(ready);

  expect(await confirm(folake, order, opening)).toMatch('there any more');
  const packing = await film(folake, order, 'tb_original_packaging_video');
  // Two films that don't fit: the tailor's packaging film of this order, and then the client's own
  // receipt film of another order.
  expect(await confirm(ada, order, packing)).toMatch('Record and upload');
  const other = await film(ada, await agreeOnOrder(ada, folake), 'ic_receipt_opening_video');
  expect(await confirm(ada, order, other)).toMatch('Record and upload');

  const receipt = await confirm(ada, order, opening);
  expect(receipt).toMatchObject({ receiptEvidenceId: opening });
  // Less than a minute old, though confirm sent a time in 2020.
  expect(Date.now() - Date.parse(receipt.receiptConfirmedAt)).toBeLessThan(60_000);
  // Once the order is received, the same receipt comes back even with a film that was refused
  // before, so a repeated call is harmless.
  expect(await confirm(ada, order, packing)).toEqual(receipt);
  expect(await ada.getOrder(String(order.id))).toMatchObject({
    ...{ status: 'delivered', receiptEvidenceId: opening },
    policySnapshot: { disputeReturn: { receiptTimestamp: receipt.receiptConfirmedAt } },
  });
  const session = { p_session_token: folake.token };
  // Arrays must have equal length in toMatchObject, so this also proves that there is one release
  // and not two.
  expect(await ask(folake, 'cofra_brovik_list_my_funds', session)).toMatchObject({
    releases: [{ wallet_transfer_state: 'transferred' }],
  });
  // An old copy of the tailor's phone.
  expect(await folake.upsertOrder(dispatched)).toMatchObject({ status: 'delivered' });
  await checkBills(folake);
});

test('who joins after they have fetched their garment pays for it, and confirms that without a film', async () => {
  const bola = await openClient('Bola Ade');
  await openWallet(bola, 100_000);
  const id = `BM-COUNTER-${bola.id}`;
  const job = { businessUid: folake.id, clientName: 'Bola Ade', clientPhone: bola.phone };
  const price = { subtotal: 20_000, totalAmount: 20_000, balance: 20_000 };
  const ready = await folake.upsertBrovikOrder(id, { ...job, ...price, status: 'ready' });
  await shakeHands(bola, folake);
  // The order was written with a name and a phone number, and shaking hands afterwards doesn't
  // link it to Bola's account: clientUid is still empty.
  const delivered = await folake.upsertOrder({ ...ready, status: 'delivered' });
  expect(delivered).toMatchObject({ status: 'delivered', clientUid: '' });

  const linked = await folake.changeBrovikOrder(delivered, { clientUid: bola.id });
  const reference = await sendInvoice(folake, linked);
  const [bill] = await rowsOf(bola, 'cofra_receivables', { cofra_reference: reference });
  await payInvoice(bola, reference, Number(bill?.balance));
  // Payment alone isn't a receipt: the order was delivered before, yet receiptConfirmedAt stays
  // null until Bola confirms.
  expect(await bola.getOrder(id)).toMatchObject({ status: 'delivered', receiptConfirmedAt: null });
  // No film is given, and the receipt says so with null. The bill is released all the same.
  expect(await confirm(bola, linked, '')).toMatchObject({ orderId: id, receiptEvidenceId: null });
  expect(await rowsOf(folake, 'cofra_receivables', { order_id: id })).toMatchObject([
    { financial_status: 'released' },
  ]);
  await checkBills(folake);
});

test('a reported problem is one case, in which both sides and the office write', async () => {
  const order = await receiveOrder();
  const about = { p_transaction_type: 'order', p_transaction_id: order.id };
  const problem = { p_reason: 'fit_problem', p_requested_outcome: 'alteration' };
  const report = { ...about, ...problem, p_description: ' Too tight ' };
  const eve = await openClient('Eve');
  expect(await ask(eve, 'brovik_create_dispute_case', report)).toMatch('Only the two sides');
  // Both reports go out together, so the server has to settle which of them opens the case. One
  // answer has duplicate false and the other true, in either order, hence the sort below.
  const reported = await Promise.all(
    [1, 2].map(() => ask(ada, 'brovik_create_dispute_case', report)),
  );
  expect(reported.map(({ duplicate }) => duplicate).sort()).toEqual([false, true]);
  const p_ticket_id = reported[0].caseId;
  expect(reported[1].caseId).toBe(p_ticket_id);
  expect(await ask(eve, 'brovik_get_dispute_case', { p_ticket_id })).toMatch('there any more');

  const answer = { p_ticket_id, p_body: 'Bring it back', p_client_message_id: 'brovik-case-1' };
  await ask(folake, 'brovik_send_dispute_case_message', answer);
  // The same message id goes out twice, as after a lost answer; the thread below holds the message
  // once.
  await ask(folake, 'brovik_send_dispute_case_message', answer);
  const path = `${ada.id}/${p_ticket_id}/1.jpg`;
  const media = ada.client.storage.from('brovik-case-media');
  await media.upload(path, Buffer.from('photo'));
  const file = {
    ...{ p_ticket_id, p_attachment_kind: 'image', p_storage_path: path, p_mime_type: 'image/jpeg' },
    ...{ p_original_name: 'seam.jpg', p_size_bytes: 5, p_duration_ms: null, p_file_hash: 'd41d' },
    ...{ p_hash_algorithm: 'MD5', p_caption: '', p_client_message_id: 'case-media-1' },
  };
  await ask(ada, 'brovik_add_dispute_case_attachment', file);
  await runDevAction('tailoring-cases/answer', p_ticket_id, 'We look into it.');
  const thread = await ask(folake, 'brovik_list_dispute_case_messages', {
    ...{ p_ticket_id, p_limit: 300 },
  });
  // Four messages: the report's description without its outer spaces, the tailor's answer, the
  // photo with its empty caption, and the office's answer.
  expect(thread.messages.map(({ sender_role, body }: Fields) => [sender_role, body])).toEqual([
    ['client', 'Too tight'],
    ['business', 'Bring it back'],
    ['client', ''],
    ['customer_care', 'We look into it.'],
  ]);
  expect(thread.attachments).toMatchObject([{ original_name: 'seam.jpg', storage_path: path }]);
  // Nobody sent these films to the case. They belong to the order, for which receiveOrder had them
  // taken at the handover and the receipt.
  expect(thread.formalEvidence).toMatchObject([
    { evidence_category: 'tb_original_packaging_video' },
    { evidence_category: 'ic_receipt_opening_video' },
  ]);
  const open = async (person: Client) =>
    (await person.client.storage.from('brovik-case-media').createSignedUrl(path, 300)).error;
  expect(await open(folake)).toBeNull();
  expect(await open(eve)).not.toBeNull();

  const events = await ask(folake, 'brovik_list_action_center_events', { p_limit: 10 });
  expect(events).toHaveLength(3);
  const side = async (person: Client) =>
    (await ask(person, 'brovik_list_action_center_events', { p_limit: 1 }))[0].is_for_client;
  expect([await side(folake), await side(ada)]).toEqual([false, true]);
  // The event is from Folake's list. Ada's call gives null and no error, and after Folake's own
  // call two of the three events are left.
  const seen = { p_event_id: events[0].id, p_actioned: true };
  expect(await ask(ada, 'brovik_mark_action_center_event', seen)).toBeNull();
  await ask(folake, 'brovik_mark_action_center_event', seen);
  expect(await ask(folake, 'brovik_list_action_center_events', { p_limit: 10 })).toHaveLength(2);

  await runDevAction('tailoring-cases/resolve', p_ticket_id);
  // This message was accepted before under the same id, but once the case has ended even a repeat
  // is refused.
  expect(await ask(ada, 'brovik_send_dispute_case_message', answer)).toMatch('has ended');
});

test('an approved return goes step by step, each by its side with its film', async () => {
  const order = await receiveOrder();
  const { caseId } = await ask(ada, 'brovik_create_dispute_case', {
    ...{ p_transaction_type: 'order', p_transaction_id: order.id, p_reason: 'fit_problem' },
    ...{ p_requested_outcome: 'alteration', p_description: 'Too tight' },
  });
  await runDevAction('tailoring-cases/approveReturn', caseId);
  await expect(runDevAction('tailoring-cases/approveReturn', caseId)).rejects.toThrow('under way');
  const [{ id } = {}] = await rowsOf(ada, 'brovik_returns', { order_id: order.id });
  const p_return_id = String(id);
  // The film's kind follows from the stage, so "tb_return_opening" goes with a
  // "tb_return_opening_video" that carries the return's id.
  const attach = async (person: Person, p_stage: string) =>
    ask(person, 'brovik_attach_return_evidence', {
      ...{ p_return_id, p_stage },
      p_evidence_id: await film(person, order, `${p_stage}_video`, { return_id: id }),
    });
  const dispatch = (person: Person) =>
    ask(person, 'brovik_dispatch_approved_return', { p_return_id });

  // While the return is just approved, the client can't send it without a packaging film, and the
  // tailor can't open it yet.
  expect(await dispatch(ada)).toMatch('while the return is "approved"');
  expect(await attach(folake, 'tb_return_opening')).toMatch('while the return is "approved"');
  expect(await attach(ada, 'ic_return_packaging')).toMatchObject({
    status: 'return_evidence_complete',
  });
  expect(await dispatch(folake)).toMatch('Only the client');
  await dispatch(ada);
  // A second dispatch is no error. It answers with where the return stands now, which is
  // "inspection" once the tailor has filmed the opening.
  expect(await dispatch(ada)).toMatchObject({ status: 'returning' });
  expect(await attach(folake, 'tb_return_opening')).toMatchObject({ status: 'inspection' });
  // The answer was lost, and the tailor has gone on.
  expect(await dispatch(ada)).toMatchObject({ status: 'inspection' });

  const inspection = {
    ...{ p_return_id, p_packaging_condition: 'Good', p_item_condition: 'Worn', p_notes: null },
    ...{ p_correct_item: true, p_appears_altered: false, p_appears_used: true },
    ...{ p_post_delivery_damage: false, p_media_evidence_ids: [], p_rejection_reason: null },
    p_decision: 'alteration',
  };
  const inspect = (given: Fields) => ask(folake, 'brovik_submit_return_inspection', given);
  expect(await inspect(inspection)).toMatch('Record inspection evidence');
  const seen = await film(folake, order, 'inspection_evidence', { return_id: id });
  // Both of the identical inspections below must give this. The cycle is still 1 the second time,
  // so a repeat doesn't count as another correction.
  const done = { status: 'completed', correction_cycle: 1 };
  expect(await inspect({ ...inspection, p_media_evidence_ids: [seen] })).toMatchObject(done);
  expect(await inspect({ ...inspection, p_media_evidence_ids: [seen] })).toMatchObject(done);
  // Unlike a repeat, a different decision is refused once the return is completed.
  expect(await inspect({ ...inspection, p_decision: 'remake' })).toMatch('is "completed"');
});

test('a return ends with its case, or by the office once it has left', async () => {
  const order = await receiveOrder();
  // Used three times for the same order. The earlier case must have ended before the next call,
  // because a repeated report gives the open case again and not a new one.
  const report = async () => {
    const { caseId } = await ask(ada, 'brovik_create_dispute_case', {
      ...{ p_transaction_type: 'order', p_transaction_id: order.id, p_reason: 'fit_problem' },
      ...{ p_requested_outcome: 'alteration', p_description: 'Too tight' },
    });
    await runDevAction('tailoring-cases/approveReturn', caseId);
    // Looked up by its case, since the order collects several returns in this test.
    const found = await rowsOf(ada, 'brovik_returns', { customer_care_ticket_id: caseId });
    return { caseId, returned: String(found[0]?.id) };
  };
  const statusOf = async (id: string) => (await rowsOf(ada, 'brovik_returns', { id }))[0]?.status;

  const first = await report();
  // The return has been approved but not sent, so ending the case cancels it.
  await runDevAction('tailoring-cases/resolve', first.caseId);
  expect(await statusOf(first.returned)).toBe('cancelled');

  const next = await report();
  const stage = { p_return_id: next.returned, p_stage: 'ic_return_packaging' };
  const packed = await film(ada, order, 'ic_return_packaging_video', { return_id: next.returned });
  await ask(ada, 'brovik_attach_return_evidence', { ...stage, p_evidence_id: packed });
  await ask(ada, 'brovik_dispatch_approved_return', { p_return_id: next.returned });
  await runDevAction('tailoring-cases/resolve', next.caseId);
  // The garment is on its way by now, so the return outlasts its case until the office ends it.
  expect(await statusOf(next.returned)).toBe('returning');
  await runDevAction('tailoring-cases/endReturn', next.caseId);
  const isTold = ({ body }: Record<string, string>) => body?.includes(': The return has ended.');
  await untilSo(async () => (await pushesTo(ada)).some(isTold));
  // A third case gets its approved return, so one that the office has ended doesn't stand in the
  // way of another.
  expect(await statusOf((await report()).returned)).toBe('approved');
});

test('a client rates a received order once, under as much of the name as wanted', async () => {
  const order = await dispatchOrder();
  const rating = {
    ...{ p_order_id: order.id, p_overall_rating: 4, p_workmanship_rating: 5, p_fit_rating: null },
    ...{ p_timeliness_rating: null, p_communication_rating: null, p_review_text: ' Fine seams ' },
    p_attribution_mode: 'first_name_initial',
  };
  const rate = (person: Person, more: Fields = {}) =>
    ask(person, 'brovik_submit_job_rating', { ...rating, ...more });
  // The order has been handed over but not received, so it is too early for a rating.
  expect(await rate(ada)).toMatch('once you have received it');
  await confirm(ada, order, await film(ada, order, 'ic_receipt_opening_video'));
  expect(await rate(folake)).toMatch('Only the client');
  expect(await rate(ada)).toMatchObject({ overall_rating: 4, review_text: 'Fine seams' });
  // Its answer was lost.
  expect(await rate(ada)).toMatchObject({ overall_rating: 4 });
  expect(await rate(ada, { p_overall_rating: 5 })).toMatch('already rated');
  const listed = { p_business_uid: folake.id };
  const [shown] = await ask(ada, 'brovik_list_public_business_ratings', listed);
  // With "first_name_initial", "Ada Obi" is shown like this, and her account's id stays out of the
  // public list.
  expect(shown.customer_display_name).toBe('Ada O.');
  expect(shown).not.toHaveProperty('client_uid');
});
