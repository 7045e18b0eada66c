/*
 * Drives the order code on phones opened for test people, and compares what a phone shows with
 * what is stored. `onBothRoads` registers the tests and passes `asksService`, on which the
 * expectation about short orders depends. Each test signs up its own people, opens one or more
 * phones with `openWorkshop`, and usually takes a job with `takeJob` before it changes anything.
 * Several phones opened for one person share that person's orders, which is how edits from
 * different places come to meet.
 */
import { writeInvoice } from '@/backend/testing/paidWork';
import { onBothRoads } from '@/backend/testing/roads';
import { type Person, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import { openBusiness, openClient, rowsOf, shakeHands } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

/**
 * The modules are required when this function is called, not when the test file is imported. Their
 * exports are spread into one object, so of two exports with the same name the later module's
 * would win.
 */
const loadPhone = () => ({
  ...(require('./orders') as typeof import('./orders')),
  ...(require('./jobForm') as typeof import('./jobForm')),
  ...(require('./takeJob') as typeof import('./takeJob')),
  ...(require('./statuses') as typeof import('./statuses')),
  ...(require('./proformas') as typeof import('./proformas')),
  ...(require('./changeOrder') as typeof import('./changeOrder')),
  ...(require('../workspace/telling/notifications') as typeof import('../workspace/telling/notifications')),
  ...(require('./notes') as typeof import('./notes')),
  ...(require('./editOrder') as typeof import('./editOrder')),
  ...(require('../records/money/invoices') as typeof import('../records/money/invoices')),
  ...(require('../records/work/orders') as typeof import('../records/work/orders')),
  ...(require('../policies/policies') as typeof import('../policies/policies')),
  ...(require('../workspace/frame') as typeof import('../workspace/frame')),
  ...(require('@/store/appStore') as typeof import('@/store/appStore')),
});

async function openWorkshop(person: Person) {
  const phone = await openWorkspacePhone(person, 'business', loadPhone);
  const { workspace } = phone;
  await until(workspace, () => phone.ordersLoader.hasLoaded(workspace));
  // Orders and tax have to be there before a test begins. The expected totals rest on this rate:
  // 100,000 and 7.5% of it make 107,500.
  await until(workspace, () => phone.policies.of(workspace).financeSettings.vatPercent === '7.5');
  const alert = () => phone.frame.of(workspace).alert;
  // Person and token stay the same, so that going offline and coming back differ in the last
  // argument alone.
  const setOnline = (isOnline: boolean) =>
    phone.useAppStore.getState().setOnlineSessionState(person.id, person.token, false, isOnline);
  return { ...phone, alert, setOnline };
}

type Workshop = Awaited<ReturnType<typeof openWorkshop>>;

/**
 * The total is typed as text and without tax, unlike the amount in the schedule editor, which
 * includes it.
 */
const job = {
  clientName: 'Folake',
  description: 'Wine aso-oke',
  agreedTotal: '100,000',
  dueDate: '15/02/2027',
};

/**
 * Takes the way of the form: fill it in, save the draft, open the order. The opened order is found
 * through `orderDetail`, so this also relies on the frame showing it afterwards. If there is none,
 * the error carries the alert's message, which tells why the opening was refused.
 */
async function takeJob({ workspace, ...phone }: Workshop, fields: object = {}) {
  phone.editJob(workspace, { ...job, ...fields });
  await phone.saveOrderDraft(workspace);
  await phone.openOrder(workspace);
  const order = phone.orderOf(workspace, phone.frame.of(workspace).orderDetail ?? '');
  if (!order) throw new Error(`Not opened: ${phone.frame.of(workspace).alert?.message}`);
  return order;
}

onBothRoads((_mark, asksService) => {
  test('an opened job has its invoice, and a new total reaches both, also when the client has it', async () => {
    const ann = await signUpPerson('Ann');
    const phone = await openWorkshop(ann);
    const { workspace } = phone;
    const order = await takeJob(phone);
    expect(order).toMatchObject({ status: 'pending', totalAmount: 107_500, dueDate: '15/02/2027' });
    const invoice = async () => (await phone.listBusinessProformaInvoices(ann.id))[0];
    expect(await invoice()).toMatchObject({
      id: order.piV2Id,
      orderId: order.id,
      labourAmount: 100_000,
      totalAmount: 107_500,
      deliveryStatus: 'draft',
    });
    // Opening empties the form and lets go of the draft, so that the next job typed doesn't carry
    // on with this one.
    const form = phone.jobForm.of(workspace);
    expect([form.savedDraftOrder, form.agreedTotal, form.clientName]).toEqual([null, '', '']);

    const edit = async (amount: string) => {
      phone.openScheduleEditor(workspace, phone.orderOf(workspace, order.id)!);
      phone.scheduleEditor.change(workspace, { amount });
      return phone.saveOrderSchedule(workspace);
    };
    // A comma that doesn't separate thousands is refused, rather than read as 1,250 or 12.50.
    expect(await edit('12,50')).toBe(false);
    expect(await edit('53,750')).toBe(true);
    // The amount edited includes the tax: 53,750 / 1.075 = 50,000, which leaves 3,750 of VAT.
    // Nothing has been paid, so the balance is the whole total.
    const repriced = { vatAmount: 3750, totalAmount: 53_750, balance: 53_750 };
    expect(await invoice()).toMatchObject(repriced);
    expect(await phone.getOrder(order.id)).toMatchObject(repriced);

    await writeInvoice(ann, order.id, { delivery_status: 'sent', client_visible: true });
    const sentAt = (await invoice())?.sentInAppAt;
    // An invoice that the client has already is repriced too. It stays sent, but with a new time
    // of sending.
    expect(await edit('60,000')).toBe(true);
    expect(await invoice()).toMatchObject({ totalAmount: 60_000, deliveryStatus: 'sent' });
    expect((await invoice())?.sentInAppAt).not.toBe(sentAt);

    // Whichever phone deletes the order, nobody owes anything for it.
    const shown = () => phone.proformas.of(workspace).businessProformas;
    // The phone must list the invoice first. Otherwise the list could be empty below because it
    // was never loaded, and not because the order was deleted.
    await until(workspace, () => shown()[0]?.deliveryStatus === 'sent');
    await phone.deleteBrovikOrder(order.id);
    await until(workspace, () => !shown().length);
  });

  test('nobody is billed without the tax, also from a phone that has never loaded it', async () => {
    const phone = await openWorkshop(await signUpPerson('Ann'));
    const { workspace, policies } = phone;
    phone.setOnline(false);
    // Puts back the state of a phone without any policies. It is offline already, so the tax can't
    // be loaded again before the order is opened.
    policies.change(workspace, policies.initial());
    phone.editJob(workspace, job);
    await phone.saveOrderDraft(workspace);
    expect(phone.alert()?.title).toBe('Order Saved');
    await phone.openOrder(workspace);
    expect(phone.alert()?.title).toBe('VAT Not Loaded Yet');
    phone.setOnline(true);
    // The same draft is opened without being typed again; with the connection back, the tax is
    // found and the total includes it.
    await phone.openOrder(workspace);
    const order = phone.orderOf(workspace, phone.frame.of(workspace).orderDetail ?? '');
    expect(order).toMatchObject({ status: 'pending', totalAmount: 107_500 });
  });

  test('a phone that was offline takes back nothing but what it has changed itself', async () => {
    const ann = await signUpPerson('Ann');
    const [shop, home] = [await openWorkshop(ann), await openWorkshop(ann)];
    const { id } = await takeJob(shop);
    await home.workspace.refresh();
    const orderOn = ({ workspace, orderOf }: Workshop) => orderOf(workspace, id)!;
    const edit = async (phone: Workshop, edits: object) => {
      phone.scheduleEditor.change(phone.workspace, edits);
      expect(await phone.saveOrderSchedule(phone.workspace)).toBe(true);
    };

    home.setOnline(false);
    // The editor is filled here with the order as it was before the other phone's edit. When it is
    // saved later, its date, description and amount are out of date, and only the priority was
    // really changed.
    home.openScheduleEditor(home.workspace, orderOn(home));
    home.typeNote(home.workspace, id, 'Neck opened by 1 cm');
    await home.addProductionNote(home.workspace, id);
    shop.openScheduleEditor(shop.workspace, orderOn(shop));
    const byShop = { dueDate: '20/02/2027', description: 'With a cap' };
    await edit(shop, { ...byShop, amount: '53,750' });
    // Saved while offline, and still reported as a success: the change is kept on the phone until
    // it can be sent.
    await edit(home, { priority: 'urgent' });
    // Another change, and the phone still shows what the other one knows.
    home.setOnline(true);
    await until(home.workspace, () => orderOn(home).changedAt !== null);
    const both = {
      ...byShop,
      ...{ totalAmount: 53_750, subtotal: 50_000, balance: 53_750, priority: 'urgent' },
      productionNotes: [{ note: 'Neck opened by 1 cm' }],
    };
    expect(orderOn(home)).toMatchObject(both);
    expect(await shop.getOrder(id)).toMatchObject(both);

    await shop.cancelOrder(shop.workspace, id);
    // By a clock that is a day behind.
    jest.spyOn(Date, 'now').mockReturnValue(Date.now() - 86_400_000);
    await home.workspace.refresh();
    // The cancellation bears a later time than this reopening, by the phone's clock. The reopening
    // has to hold all the same, so the order of changes can't be decided by comparing the phones'
    // times.
    await home.reopenOrder(home.workspace, id);
    jest.restoreAllMocks();
    expect(await shop.getOrder(id)).toMatchObject({ status: 'in_progress' });
  });

  test('a new phone gets orders that are over in short, and whole before anything changes them', async () => {
    const ann = await signUpPerson('Ann');
    const shop = await openWorkshop(ann);
    const { id } = await takeJob(shop);
    await shop.cancelOrder(shop.workspace, id);
    // Taken from the phone that made the order and so has its whole history, to compare with what
    // the other phones load.
    const titles = shop.orderOf(shop.workspace, id)!.timeline.map(({ title }) => title);

    const home = await openWorkshop(ann);
    const seen = () => home.orderOf(home.workspace, id)!;
    expect(seen()).toMatchObject({
      isShort: !asksService,
      status: 'cancelled',
      totalAmount: 107_500,
    });
    // Showing the order's details is what makes the `openedOrder` loader fetch the whole of a
    // short one.
    home.frame.change(home.workspace, { orderDetail: id });
    await until(home.workspace, () => !seen().isShort);
    expect(seen().timeline.map(({ title }) => title)).toEqual(titles);

    const third = await openWorkshop(ann);
    // This phone never shows the details, so reopening has to get the whole order by itself. If it
    // saved the short one instead, the earlier titles would be missing from the stored timeline.
    await third.reopenOrder(third.workspace, id);
    const stored = await home.getOrder(id);
    expect(stored?.timeline.map(({ title }) => title)).toEqual([...titles, 'Order reopened']);
  });

  test('a draft is taken up on another phone, with the account of the client picked there', async () => {
    const ann = await signUpPerson('Ann');
    const first = await openWorkshop(ann);
    first.editJob(first.workspace, { ...job, selectedClientId: 'C1', clientPhone: '080' });
    await first.saveOrderDraft(first.workspace);
    const [draft] = first.orders.of(first.workspace).orders;

    const second = await openWorkshop(ann);
    const { workspace } = second;
    const [found] = second.orders.of(workspace).orders;
    expect(found).toMatchObject({ id: draft?.id, status: 'draft' });
    second.takeUpDraft(workspace, found!);
    expect(second.jobForm.of(workspace)).toMatchObject({ ...job, agreedTotal: '100,000' });
    second.editJob(workspace, { selectedClientId: 'C2', clientUid: '', clientName: 'Bola' });
    // The first phone changes the fabric after the second has taken up the draft. Opening it on
    // the second must keep that fabric, and still send the client picked there, including the
    // emptied `clientUid`.
    first.editJob(first.workspace, { fabricType: 'Aso-oke' });
    await first.saveOrderDraft(first.workspace);
    await second.openOrder(workspace);
    expect(await second.getOrder(found!.id)).toMatchObject({
      fabricType: 'Aso-oke',
      status: 'pending',
      clientId: 'C2',
      clientName: 'Bola',
      clientUid: '',
    });
  });

  test('an invoice is registered with the wallet once, for the client of its order', async () => {
    const [tailor, client] = [await openBusiness('Ann’s'), await openClient('Bola')];
    await shakeHands(client, tailor);
    const phone = await openWorkshop(tailor);
    const { workspace } = phone;
    const order = await takeJob(phone, { clientUid: client.id });
    const sent = await phone.sendProformaInvoice(order.id, client.id);
    expect(sent).toMatchObject({ paymentStatus: 'proforma_unpaid', balance: 107_500 });
    expect(sent.cofraReference).toMatch(/^VURE-PF-\d{8}-/);
    // Sending again gives back the same reference instead of registering a second invoice.
    expect(await phone.sendProformaInvoice(order.id, client.id)).toMatchObject({
      cofraReference: sent.cofraReference,
    });

    // This client has an account, so the business can't declare the order delivered by itself: the
    // status is refused with an alert that asks for the receipt.
    await phone.changeOrderStatus(workspace, order.id, 'delivered');
    expect(phone.alert()?.title).toBe('I/C Receipt Required');
    await phone.cancelOrder(workspace, order.id);
    // Waits for the sign that the client has been told, before the client's own rows are read.
    await until(workspace, () =>
      phone.notifications
        .of(workspace)
        .notificationCenter.some(({ status }) => status === 'delivered_inside_orvanta'),
    );
    expect(await rowsOf(client, 'items', { type: 'order_cancelled' })).toMatchObject([
      { sourceId: order.id },
    ]);

    const walkIn = await takeJob(phone);
    // A job taken without `clientUid` has nobody to send an invoice to, so the call rejects.
    const sending = phone.sendProformaInvoice(walkIn.id, '');
    await expect(sending).rejects.toThrow('This client is not in Orvanta');
  });

  test('work goes on from where it stands', async () => {
    const phone = await openWorkshop(await signUpPerson('Ann'));
    const { workspace } = phone;
    const { id } = await takeJob(phone);
    const now = () => phone.orderOf(workspace, id)!;

    // With an empty name, the tailor's id is shown in its place.
    await phone.assignTailor(workspace, id, { tailorId: 'T1', tailorName: '' });
    expect(now()).toMatchObject({ status: 'assigned', assignedTailorName: 'T1' });
    await phone.changeOrderStatus(workspace, id, 'ready');
    const { timeline } = now();
    // Repeating the present status changes nothing, not even the timeline.
    await phone.changeOrderStatus(workspace, id, 'ready');
    expect(now().timeline).toEqual(timeline);
    await phone.changeOrder(workspace, now(), { priority: 'high' }, { type: 'x', title: 'x' });
    const { notificationCenter } = phone.notifications.of(workspace);
    // One notification, though the order was also assigned, set to ready a second time and given
    // another priority.
    expect(notificationCenter.map(({ type }) => type)).toEqual(['order_ready']);

    // The packaging video has been taken, and then something had to be mended.
    const filmed = { packagingEvidenceId: 'EV-1' };
    await phone.changeOrder(workspace, now(), filmed, { type: 'x', title: 'x' });
    await phone.changeOrderStatus(workspace, id, 'in_progress');
    await phone.changeOrderStatus(workspace, id, 'ready');
    // The evidence is still attached after the detour through `in_progress`, so being ready again
    // leads straight to `evidence_complete`, without another video.
    expect(now()).toMatchObject({ status: 'ready', handoverStatus: 'evidence_complete' });

    // Nobody else could say so: this client isn't in Orvanta.
    await phone.confirmDelivered(workspace, id);
    expect(await phone.getOrder(id)).toMatchObject({ status: 'delivered' });
    await phone.reopenOrder(workspace, id);
    await phone.changeOrderStatus(workspace, id, 'fitting');
    // The first round sets a fitting date and the second clears it. Both have to be stored, and
    // neither may move the order out of `fitting`.
    for (const fittingDate of ['18/02/2027', '']) {
      phone.openScheduleEditor(workspace, now());
      const schedule = { dueDate: '20/02/2027', fittingDate, priority: 'urgent' };
      phone.scheduleEditor.change(workspace, schedule);
      expect(await phone.saveOrderSchedule(workspace)).toBe(true);
      expect(await phone.getOrder(id)).toMatchObject({ ...schedule, status: 'fitting' });
    }
    await phone.cancelOrder(workspace, id);
    // A cancelled order ignores ordinary steps; `reopenOrder` is what brings it back into work.
    await phone.changeOrderStatus(workspace, id, 'sewing');
    expect(now().status).toBe('cancelled');
    await phone.reopenOrder(workspace, id);
    phone.typeNote(workspace, id, ' Neck opened by 1 cm ');
    await phone.addProductionNote(workspace, id);
    const stored = await phone.getOrder(id);
    expect(stored).toMatchObject({
      status: 'in_progress',
      productionNotes: [{ note: 'Neck opened by 1 cm' }],
    });
    // Whichever way an entry came into the timeline, it must name who did it.
    expect(stored?.timeline.filter(({ actorName }) => !actorName)).toEqual([]);
  });
});
