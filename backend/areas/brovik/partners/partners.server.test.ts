/*
 * Follows work that one business passes on to another, from the link between them through offers
 * and counter-offers to the sublet and its end. Both sides write to the tables with their own
 * clients, and the tests check which side may take which step, what the database fills in and whom
 * it notifies. The tests share one link and depend on their order: the first makes it active, the
 * second makes offers under it and the last ends it.
 */
import type { Fields } from '@/base/fields';
import { crossing } from '../../../testing/crossing';
import { runDevAction } from '../../../testing/server';
import { type Business, openBusiness, rowsOf } from '../../../testing/workshops';

let folake: Business;
let musa: Business;
let linkId: string;

const links = ({ client }: Business) => client.from('brovik_b2b_relationships');

/**
 * The conflict is on the pair, so a request in either direction reaches the same row. The id sent
 * is the same for all pairs, so callers must use the one that comes back.
 */
const ask = (from: Business, to: Business) =>
  links(from)
    .upsert({ id: 'any', recipient_uid: to.id, status: 'pending' }, { onConflict: 'pair_key' })
    .select()
    .single();

/**
 * Gives the error message or the new status, so one expectation can cover a refusal or a success.
 */
const move = async (business: Business, status: string) => {
  const { data, error } = await links(business)
    .update({ status })
    .eq('id', linkId)
    .select()
    .single();
  return error?.message ?? data.status;
};

beforeAll(async () => {
  [folake, musa] = [await openBusiness('Folake Couture'), await openBusiness('Arewa Stitches')];
  const { data } = await ask(folake, musa).throwOnError();
  linkId = data.id;
});

const offers = ({ client }: Business) => client.from('brovik_sublet_offers');
const rounds = ({ client }: Business) => client.from('brovik_sublet_negotiation_rounds');

test('partners offer and counter in turns, and an answer names the round that it saw', async () => {
  // Asking twice keeps the link and its id, and the one who asked can't accept on behalf of the
  // other.
  expect((await ask(folake, musa)).data).toMatchObject({ id: linkId, status: 'pending' });
  expect(await move(folake, 'active')).toMatch('Only the receiving T/B can accept');
  // Both want it.
  expect((await ask(musa, folake)).data).toMatchObject({
    ...{ id: linkId, initiator_uid: folake.id, status: 'active' },
  });

  const order = await folake.upsertBrovikOrder(`BM-${folake.id}`, {
    businessUid: folake.id,
    garmentType: 'Agbada',
  });
  const path = `brovik-orders/${order.id}/fabric.jpg`;
  await folake.client.storage.from('chat-media').upload(path, 'Ivory');
  const picture = { attachment_type: 'fabric_image', storage_path: path };
  await folake.client
    .from('brovik_relay_attachments')
    .insert({
      ...picture,
      ...{ order_id: order.id, storage_bucket: 'chat-media', sender_uid: folake.id },
    })
    .throwOnError();
  // The offer itself is round 1, at 20,000, so the first counter-offer carries number 2.
  const offer = {
    ...{ id: `SLTO-${folake.id}`, parent_order_id: order.id, b2b_relationship_id: linkId },
    ...{ origin_business_uid: folake.id, receiving_business_uid: musa.id, scope_mode: 'whole' },
    ...{ current_amount: 20_000, completion_date: '2027-03-01' },
  };
  const foreign = { ...offer, id: 'SLTO-x', parent_order_id: 'BM-of-others' };
  expect((await offers(folake).insert(foreign)).error?.message).toMatch('one of your own orders');
  await offers(folake).insert(offer).throwOnError();
  const counter = (business: Business, round_number: number, more: Fields = {}) =>
    rounds(business).insert({
      ...{ offer_id: offer.id, round_number, proposed_by_uid: business.id, amount: 25_000 },
      ...more,
    });
  // Folake made the last proposal, so the turn is Musa's.
  expect((await counter(folake, 2)).error?.message).toMatch('Wait for the other T/B');
  await counter(musa, 2).throwOnError();
  // What asked for it is done.
  const asked = { notification_type: 'sublet_offer_offered' };
  expect(await rowsOf(musa, 'brovik_sublet_notifications', asked)).toMatchObject([
    { resolved_at: expect.any(String) },
  ]);
  // Once more, as its answer was lost.
  expect((await counter(musa, 2)).error?.code).toBe('23505');
  expect((await counter(folake, 2)).error?.message).toMatch('Offer changed');
  expect(await rowsOf(folake, 'brovik_sublet_offers', { id: offer.id })).toMatchObject([
    { status: 'negotiating', current_round: 2, current_amount: 25_000 },
  ]);

  // The round goes along with the acceptance, so nobody agrees to an amount they haven't seen:
  // round 1 stood for 20,000, while round 2 stands for 25,000.
  const accept = async (current_round: number) => {
    const change = { status: 'accepted', current_round };
    const { data, error } = await offers(folake)
      .update(change)
      .eq('id', offer.id)
      .select()
      .single();
    return error?.message ?? data;
  };
  expect(await accept(1)).toMatch('Offer changed. Refresh and try again.');
  expect(await accept(2)).toMatchObject({ agreed_amount: 25_000, accepted_by_uid: folake.id });

  // Accepting the offer has created the sublet. It carries the amount, the round and the garment
  // of the order, and Musa can read it.
  const [sublet] = await rowsOf(musa, 'brovik_sublets', { offer_id: offer.id });
  const agreed = { agreed_amount: 25_000, accepted_round: 2, garment_type: 'Agbada' };
  expect(sublet).toMatchObject({ status: 'accepted', ...agreed });
  const address = `/storage/v1/object/public/chat-media/${path}`;
  // The pictures are copied into the sublet with a full address made from the bucket and the path.
  expect(sublet!.production_attachments_snapshot).toEqual([
    { attachment_type: 'fabric_image', original_name: null, url: address },
  ]);
  // The first offer covers the whole order, so any part overlaps with it. The same offer is sent
  // again at the end of the test, when the sublet has been cancelled, and then it is stored.
  const second = { ...offer, id: 'SLTO-2', scope_mode: 'parts', scope_items: ['Sewing'] };
  const refused = await offers(folake).insert(second);
  expect(refused.error?.message).toMatch('already covered by an active child Sublet');

  const step = async (business: Business, status: string) => {
    const change = business.client.from('brovik_sublets').update({ status });
    const { data, error } = await change.eq('id', sublet!.id).select().single();
    return error?.message ?? data.status;
  };
  // Each step belongs to one side and follows a fixed path: the originating business hands over,
  // and the receiving one can't start work straight from awaiting_handover.
  expect(await step(musa, 'awaiting_handover')).toMatch('Only the originating T/B');
  expect(await step(folake, 'awaiting_handover')).toBe('awaiting_handover');
  expect(await step(musa, 'in_progress')).toMatch('cannot move from awaiting_handover');
  // The report claims completed, but the status stored with it is the one the sublet really has.
  const report = () =>
    musa.client.from('brovik_sublet_progress').insert({
      ...{ sublet_id: sublet!.id, author_business_uid: musa.id, note: 'The collar is done' },
      status_snapshot: 'completed',
    });
  await report().throwOnError();
  expect(await rowsOf(folake, 'brovik_sublet_progress', { sublet_id: sublet!.id })).toMatchObject([
    { status_snapshot: 'awaiting_handover' },
  ]);
  const heard = await rowsOf(musa, 'brovik_sublet_notifications', {
    notification_type: 'sublet_awaiting_handover',
  });
  expect(heard).toMatchObject([{ sublet_id: sublet!.id, sender_business_uid: folake.id }]);
  // Only the receiver can mark a notification as read. For the other side the call gives null and
  // no error.
  const markRead = async ({ id, client }: Business) => {
    const given = { p_notification_id: heard[0]!.id, p_business_uid: id };
    return (await client.rpc('brovik_mark_sublet_notification_read', given)).data;
  };
  expect(await markRead(folake)).toBeNull();
  expect(await markRead(musa)).toMatchObject({ read_at: expect.any(String) });

  // A dispute stops the steps of both sides, and settling it returns the sublet to the status it
  // had before.
  await runDevAction('tailoring-sublets/dispute', sublet!.id as string);
  expect(await step(musa, 'materials_received')).toMatch('cannot move from disputed');
  await runDevAction('tailoring-sublets/settle', sublet!.id as string);
  expect(await rowsOf(musa, 'brovik_sublets', { id: sublet!.id })).toMatchObject([
    { status: 'awaiting_handover' },
  ]);
  // Cancelling is final: a second attempt is refused, steps and reports stop, and the offer is
  // cancelled along with the sublet.
  await runDevAction('tailoring-sublets/cancel', sublet!.id as string);
  await expect(runDevAction('tailoring-sublets/cancel', sublet!.id as string)).rejects.toThrow(
    'This sublet has ended already.',
  );
  expect(await step(musa, 'materials_received')).toMatch('cannot move from cancelled');
  expect((await report()).error?.message).toMatch('takes no more progress');
  expect(await rowsOf(musa, 'brovik_sublet_offers', { id: offer.id })).toMatchObject([
    { status: 'cancelled' },
  ]);
  await offers(folake).insert(second).throwOnError();
});

test('of offers that overlap one is accepted, and an order takes the rest along', async () => {
  const zuma = await openBusiness('Zuma Kaftans');
  const { data: link } = await ask(folake, zuma).throwOnError();
  await links(zuma).update({ status: 'active' }).eq('id', link.id).throwOnError();
  const order = await folake.upsertBrovikOrder(`BM-2-${folake.id}`, { businessUid: folake.id });
  const offer = async (to: Business, scope_items: string[]) => {
    const { data } = await offers(folake)
      .insert({
        ...{ id: `SLTO-${scope_items.join('-')}-${to.id}`, parent_order_id: order.id },
        ...{ b2b_relationship_id: to === zuma ? link.id : linkId, origin_business_uid: folake.id },
        ...{ receiving_business_uid: to.id, scope_mode: 'parts', scope_items },
        ...{ current_amount: 9000, completion_date: '2027-03-01' },
      })
      .select()
      .single()
      .throwOnError();
    return data.id as string;
  };
  // The second offer shares embroidery with the first, and the different capital doesn't hide
  // that. Cutting overlaps with neither.
  const embroidery = await offer(musa, ['Embroidery']);
  const rival = await offer(zuma, ['Beading', 'embroidery']);
  const cutting = await offer(zuma, ['Cutting']);
  // Gives the statuses in the order of the ids listed here, whatever order the rows arrive in.
  const statuses = async () => {
    const all = await rowsOf(folake, 'brovik_sublet_offers', { parent_order_id: order.id });
    return [embroidery, rival, cutting].map((id) => all.find((each) => each.id === id)?.status);
  };

  // Both partners accept at nearly the same time. Zuma comes second and gets an error, so a part
  // can't be promised twice even when the two answers cross.
  const late = await crossing(
    {
      by: musa,
      sql: `update brovik_sublet_offers set status = 'accepted' where id = $1`,
      values: [embroidery],
    },
    () => offers(zuma).update({ status: 'accepted' }).eq('id', rival),
  );
  expect(late).toMatchObject({ value: { error: { message: expect.stringMatching('no longer') } } });
  // Only the rival offer falls away. The one for cutting is still open, since it shares no part
  // with the accepted one.
  expect(await statuses()).toEqual(['accepted', 'cancelled', 'offered']);
  const told = { notification_type: 'sublet_offer_cancelled' };
  expect(await rowsOf(zuma, 'brovik_sublet_notifications', told)).toMatchObject([
    { sublet_offer_id: rival, sender_business_uid: folake.id },
  ]);

  // Zuma has the garment in hand when the order is cancelled, and Musa hasn't.
  await offers(zuma).update({ status: 'accepted' }).eq('id', cutting).throwOnError();
  // This offer stays unanswered, to show what cancelling the order does to an open one.
  const finishing = await offer(zuma, ['Finishing']);
  const work = { offer_id: cutting };
  // The order of the pairs matters: Folake has to hand over before Zuma can confirm the materials.
  for (const [business, status] of [
    [folake, 'awaiting_handover'],
    [zuma, 'materials_received'],
  ] as const) {
    await business.client.from('brovik_sublets').update({ status }).match(work).throwOnError();
  }
  const finished = folake.upsertBrovikOrder(order.id, { ...order, status: 'ready' });
  await expect(finished).rejects.toThrow('A partner still has a part of this order.');
  await folake.upsertBrovikOrder(order.id, { ...order, status: 'cancelled' });
  // Musa's accepted offer is cancelled because nothing was handed over. Zuma's stays accepted, and
  // its sublet keeps its status with a mark that the order was cancelled, as the garment still has
  // to come back from there.
  expect(await statuses()).toEqual(['cancelled', 'cancelled', 'accepted']);
  expect(await rowsOf(zuma, 'brovik_sublet_offers', { id: finishing })).toMatchObject([
    { status: 'cancelled' },
  ]);
  expect(await rowsOf(zuma, 'brovik_sublets', work)).toMatchObject([
    { status: 'materials_received', parent_cancelled_at: expect.any(String) },
  ]);
  const toldOfOrder = { notification_type: 'sublet_order_cancelled' };
  expect(await rowsOf(zuma, 'brovik_sublet_notifications', toldOfOrder)).toHaveLength(1);
  await expect(offer(zuma, ['Beading'])).rejects.toThrow('This order has been cancelled.');
  // Reopening the order removes that mark, so Zuma's sublet carries on from where it was.
  const reopened = { ...order, status: 'in_progress', reopenedAt: Date.now() };
  await folake.upsertBrovikOrder(order.id, reopened);
  expect(await rowsOf(zuma, 'brovik_sublets', work)).toMatchObject([{ parent_cancelled_at: null }]);
});

// This has to run last, as the other tests need the link. Asking again would reach the same row,
// so without the refusal a new request could turn an ended link back into a pending one.
test('an ended link stays ended', async () => {
  expect(await move(folake, 'ended')).toBe('ended');
  expect(await move(musa, 'active')).toMatch('Relationship changed');
  expect((await ask(folake, musa)).error?.message).toMatch('cannot overwrite its existing history');
});
