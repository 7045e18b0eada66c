/*
 * Runs the Action Center on a bare workspace: a store that holds the initial state of the slices,
 * and one room with three action sources. The tests write records into the slices with change,
 * then compare what actionItemsOf makes of them with the ids or statuses they expect. They share
 * this one workspace, so what a test leaves in a slice is still there in the next one unless it is
 * overwritten. The last test therefore empties the orders and proformas before it looks at the
 * whole list.
 */
import { createStore } from 'zustand/vanilla';

import { dayOf, typedDay } from '@/base/dates';
import { completeOrder, orders } from '../orders/orders';
import { proformas } from '../orders/proformas';
import { subletActions } from '../partners/subletActions';
import { subletNotices } from '../partners/subletNotices';
import { sublets } from '../partners/sublets';
import { caseEvents } from '../proof/caseEvents';
import { brovikProformaInvoiceFromRow } from '../records/money/invoices';
import { noticeOf } from '../records/people/notices';
import { brovikJobRequestFromRow } from '../records/work/jobRequests';
import { fromSubletNotificationRow, subletOf } from '../records/work/sublets';
import { incomingRequestsLoader, jobRequests } from '../requests/jobRequests';
import { frame } from '../workspace/frame';
import { loads } from '../workspace/jobs';
import { type BrovikNotification, notifications } from '../workspace/telling/notifications';
import type { Workspace } from '../workspace/workspace.types';
import {
  actionCenter,
  actionItemsOf,
  notices,
  openActionItem,
  setActionItemLifecycle,
} from './actionCenter';
import { reminders } from './reminders';

/** Only its state: nothing loads. */
const slices = [
  ...[frame, orders, proformas, notifications, actionCenter],
  ...[caseEvents, subletNotices, sublets, jobRequests, loads],
];
/**
 * The order of the sources matters: of items with the same id the first source's stays. The cast
 * lets the object go without the other fields of a workspace, so code under test that needs more
 * of them has to have them added here.
 */
const workspace = {
  me: 'me',
  rooms: [{ actionSources: [notices, reminders, subletActions] }],
  store: createStore<Record<string, object>>(() =>
    Object.fromEntries(slices.map(({ name, initial }) => [name, initial()])),
  ),
} as unknown as Workspace;

/**
 * Reads the list anew at the call, in the order in which it is shown.
 */
const ids = () => actionItemsOf(workspace).map(({ id }) => id);
/**
 * The fields given come last in the row, so a case can replace the total or the delivery status.
 */
const invoice = (id: string, fields: object) =>
  brovikProformaInvoiceFromRow({
    ...{ id, serial_no: id, total: 5000, delivery_status: 'sent' },
    ...fields,
  });

test('the Action Center lists what needs the business, and remembers what was done about it', () => {
  // Thirteen ready orders are one more than the twelve READY items expected below, which pins the
  // limit. The delivered order has a fitting date too, yet must give no item.
  const order = (id: string, fields: object) => completeOrder({ id, ...fields });
  orders.change(workspace, {
    orders: [
      order('done', { status: 'delivered', fittingDate: '01/02/2027' }),
      order('fit', { status: 'pending', fittingDate: '01/02/2027' }),
      ...Array.from({ length: 13 }, (_, index) => order(`r${index}`, { status: 'ready' })),
    ],
  });
  // The first two are owed and get a PAY item. Only 'open' has had nothing paid, so BA-unpaid
  // counts 1. The paid, cancelled and draft ones must add nothing.
  proformas.change(workspace, {
    businessProformas: [
      invoice('open', { balance: 5000 }),
      invoice('part', { balance: 2000, deposit_paid: 3000 }),
      invoice('paid', { balance: 0, deposit_paid: 5000 }),
      invoice('off', { balance: 5000, lifecycle_status: 'cancelled' }),
      invoice('draft', { balance: 5000, delivery_status: 'draft' }),
    ],
  });
  // A creation time of 5 makes the notices older than the reminders, so they come last within
  // their level of urgency.
  const notice = (id: string, type: string, more: object = {}) =>
    noticeOf({ id, type, createdAt: 5, ...more });
  // N1 is urgent despite its capitals, since levels are looked up in lower case. N2 meets the
  // stock rule, which has no route. N3 would fit the invoice rule, so its absence shows that
  // notices for clients are taken out before. N4 has a priority that levels doesn't know, which
  // ranks it as normal.
  actionCenter.change(workspace, {
    receivedNotices: [
      notice('N1', 'cofra_payment_received', { priority: 'URGENT', title: 'Paid' }),
      notice('N2', 'low_stock'),
      notice('N3', 'brovik_proforma_invoice'),
      notice('N4', 'brovik_job_request', { read: true, priority: 'critical' }),
    ],
  });
  // Two filters keep this one out: it is addressed to another person, and its type is one that the
  // business has its own reminders for.
  const told = { ...notice('T1', 'order_ready'), clientUid: 'somebody else' } as BrovikNotification;
  notifications.change(workspace, { notificationCenter: [told] });

  // N1 is last of the urgent ones by its age, though its source is asked first. N4 closes the list
  // for the same reason.
  const urgent = ['PAY-open', 'PAY-part', 'BA-unpaid', 'N1'];
  const ready = Array.from({ length: 12 }, (_, index) => `READY-r${index}`);
  expect(ids()).toEqual([...urgent, 'FIT-fit', ...ready, 'N4']);
  const before = actionItemsOf(workspace);
  expect(before.find(({ id }) => id === 'BA-unpaid')?.message).toMatch(/^1 unpaid/);
  expect(before.find(({ id }) => id === 'N4')).toMatchObject({
    ...{ lifecycleStatus: 'seen', actionTab: 'dashboard' },
  });

  // A change of tab makes a new state, so the items are built again. They are equal, and toBe
  // checks that the very same array comes back.
  frame.change(workspace, { activeTab: 'reports' });
  expect(actionItemsOf(workspace)).toBe(before);

  // Neither id belongs to a received notice, so markRead returns before it would call the service.
  setActionItemLifecycle(workspace, 'BA-unpaid', 'resolved');
  openActionItem(workspace, before.find(({ id }) => id === 'READY-r3')!);
  expect(frame.of(workspace)).toMatchObject({
    activeTab: 'businessOrders',
    orderDetail: 'r3',
  });
  const statusOf = (wanted: string) =>
    actionItemsOf(workspace).find(({ id }) => id === wanted)?.lifecycleStatus;
  // N1 wasn't touched and stays new, so a stored status applies to its own id alone.
  expect([statusOf('BA-unpaid'), statusOf('READY-r3'), statusOf('N1')]).toEqual([
    'resolved',
    'actioned',
    'new',
  ]);
});

test('the next fittings are listed, and one that was seen is new again when its day moves', () => {
  // Gives the day that many days from now in the form in which orders hold a fitting date.
  const day = (offset: number) => typedDay(dayOf(Date.now() + offset * 86_400_000));
  const show = (offsets: number[]) =>
    orders.change(workspace, {
      orders: offsets.map((offset) =>
        completeOrder({ id: `f${offset}`, status: 'pending', fittingDate: day(offset) }),
      ),
    });
  const fittings = () => actionItemsOf(workspace).filter(({ type }) => type === 'fitting_reminder');
  // The days go in backwards, from 13 to 1, behind one that is three days past. Coming out as 1 to
  // 12 shows that they are sorted, that the past one is left out and that the limit cuts off the
  // latest.
  show([-3, ...Array.from({ length: 13 }, (_, index) => 13 - index)]);
  expect(fittings().map(({ id }) => id)).toEqual(
    Array.from({ length: 12 }, (_, index) => `FIT-f${index + 1}`),
  );
  show([2]);
  setActionItemLifecycle(workspace, 'FIT-f2', 'resolved');
  expect(fittings()).toMatchObject([{ lifecycleStatus: 'resolved' }]);
  // The order keeps its id, so the item is still FIT-f2 and its stored 'resolved' is still there.
  // It no longer counts because the item's version has changed with the day.
  orders.change(workspace, ({ orders: [order] }) => ({
    orders: [{ ...order!, fittingDate: day(5) }],
  }));
  expect(fittings()).toMatchObject([{ id: 'FIT-f2', lifecycleStatus: 'new' }]);
});

test('a request is new again when its client answers the terms', () => {
  // Replaces the single request, as a fresh load would after either side has moved.
  const show = (negotiation_status: string, proposal_version: number) =>
    jobRequests.change(workspace, {
      jobRequests: [
        brovikJobRequestFromRow({
          ...{ id: 'R3', client_name: 'Bola', workflow_stage: 'negotiating' },
          ...{ negotiation_status, proposal_version },
        }),
      ],
    });
  const asked = { id: 'N5', type: 'brovik_job_request', sourceId: 'R3', title: 'New Incoming Job' };
  // The notice is read already, so 'new' in a later step can only come from the client's answer.
  // It also keeps markRead from calling the service.
  actionCenter.change(workspace, { receivedNotices: [noticeOf({ ...asked, read: true })] });
  const look = () => actionItemsOf(workspace).find(({ id }) => id === 'N5')!;
  const steps = [
    ['tailor_proposed', 1],
    ['client_countered', 2],
    ['tailor_proposed', 3],
    ['client_approved', 3],
  ] as const;
  // A round notes the status before and after opening. In round two the version becomes 'Counter
  // Offer 2', which differs from the stored one, so the item is new. In round three it has no
  // version again; that doesn't match 'Counter Offer 2' either, and the read notice falls back to
  // 'seen'.
  const seen = steps.map(([status, version]) => {
    show(status, version);
    const { title, lifecycleStatus } = look();
    openActionItem(workspace, look());
    return [title, lifecycleStatus, look().lifecycleStatus];
  });
  expect(seen).toEqual([
    ['New Incoming Job', 'seen', 'actioned'],
    ['Counter Offer', 'new', 'actioned'],
    ['New Incoming Job', 'seen', 'actioned'],
    ['Terms Approved', 'new', 'actioned'],
  ]);
});

test('what was answered elsewhere or overtaken needs nobody any more', () => {
  orders.change(workspace, { orders: [] });
  proformas.change(workspace, { businessProformas: [] });
  const request = (id: string, negotiation_status: string) =>
    brovikJobRequestFromRow({ id, negotiation_status, workflow_stage: 'negotiating' });
  // R1 is answered and R2 still waits for the business. R3 is left out on purpose, to stand for a
  // deleted request.
  jobRequests.change(workspace, {
    jobRequests: [request('R1', 'tailor_accepted'), request('R2', 'client_countered')],
  });
  const asked = noticeOf({ type: 'brovik_job_request', createdAt: 5 });
  actionCenter.change(workspace, {
    receivedNotices: [
      { ...asked, id: 'taken', sourceId: 'R1' },
      { ...asked, id: 'open', sourceId: 'R2' },
      { ...asked, id: 'deleted', sourceId: 'R3' },
    ],
  });
  // Without this, the missing R3 would count as not loaded yet, and its notice would stay new.
  loads.change(workspace, {
    [incomingRequestsLoader.what]: { status: 'ready', problem: '', hasLoaded: true },
  });
  // The minute sets the order of the notices: 'begun' at 10:02 is older than 'returned' at 10:04,
  // and both are about O1.
  const told = (id: string, sublet_offer_id: string, minute: number) =>
    fromSubletNotificationRow({ id, sublet_offer_id, created_at: `2027-01-02T10:0${minute}:00Z` });
  // Both works changed at 10:05, after all the notices. They differ in who did it.
  const work = (offer_id: string, last_status_changed_by_uid: string) =>
    subletOf({
      id: offer_id,
      offer_id,
      last_status_changed_by_uid,
      updated_at: '2027-01-02T10:05Z',
    });
  subletNotices.change(workspace, {
    subletNotices: [told('returned', 'O1', 4), told('begun', 'O1', 2), told('approved', 'O2', 1)],
  });
  sublets.change(workspace, { sublets: [work('O1', 'partner'), work('O2', 'me')] });
  const statuses = actionItemsOf(workspace).map(({ id, lifecycleStatus }) => [id, lifecycleStatus]);
  // 'begun' is gone, overtaken by the later notice of the same offer. 'returned' stays new because
  // the partner made the last change, while 'approved' is resolved because this person has acted
  // since.
  expect(Object.fromEntries(statuses)).toEqual({
    ...{ taken: 'resolved', open: 'new', deleted: 'resolved' },
    ...{ returned: 'new', approved: 'resolved' },
  });
});
