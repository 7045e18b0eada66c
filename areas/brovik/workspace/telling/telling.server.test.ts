/*
 * Checks what people hear of each other's steps, with workspace phones that talk to the test
 * backend. The first two tests call the telling functions directly and compare the phone's own
 * list with what the server has stored or pushed. The third one goes the other way: it takes a
 * push from the server, hands it to the phone's target for its type and waits for the right record
 * to open. Much of this happens in the background, so the tests poll with `until` and `untilSo`
 * before they expect anything.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { agreeOnOrder, sendInvoice } from '@/backend/testing/paidWork';
import { askApi, type Person, pushesTo, signUpPerson } from '@/backend/testing/server';
import { until, untilSo } from '@/backend/testing/waiting';
import { openBusiness, openClient } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

/**
 * The modules are required inside the function, so they load when it is called and not together
 * with this file.
 */
const loadPhone = () => ({
  ...(require('../../records/work/jobRequests') as typeof import('../../records/work/jobRequests')),
  ...(require('./notifications') as typeof import('./notifications')),
  ...(require('./history') as typeof import('./history')),
  ...(require('./pushes') as typeof import('./pushes')),
});

// Phones report here that the stranger can't be told.
jest.spyOn(console, 'log').mockImplementation();
jest.spyOn(console, 'warn').mockImplementation();

test('a client’s request reaches the business as push and notice, and a stranger hears nothing', async () => {
  const [ann, bob, eve] = [
    await openBusiness('Ann’s'),
    await signUpPerson('Bob Client'),
    await signUpPerson('Eve'),
  ];
  // Only Ann registers a push token. Eve has none, so `sendBrovikPush` returns false for her.
  const deviceId = `phone-${ann.id}`;
  const device = { token: ann.token, body: { deviceId, token: `push-${ann.id}` } };
  await askApi('/push/device/fcm-token', device);
  const phone = await openWorkspacePhone(bob, 'individual', loadPhone);
  const { workspace } = phone;
  const id = `REQ-${bob.id}`;
  await phone.upsertBrovikJobRequest(id, { senderUid: bob.id, receiverUid: ann.id });

  expect(await phone.sendBrovikPush(ann.id, 'brovik-job-request', id)).toBe(true);
  expect(await phone.sendBrovikPush(eve.id, 'brovik-job-request', id)).toBe(false);

  const told = { type: 'brovik_job_request', title: 'New Incoming Job', sourceId: id };
  await phone.createNotification(workspace, { ...told, clientUid: ann.id });
  await phone.createNotification(workspace, { ...told, clientUid: eve.id });
  await phone.createNotification(workspace, {});
  // The newest comes first. The empty one has no recipient and stays local. Eve's stays queued,
  // because `sentNotices` swallows the server's PT404 before it gets to `markDelivered`. Ann's is
  // delivered.
  const { notificationCenter } = phone.notifications.of(workspace);
  expect(notificationCenter.map(({ status }) => status)).toEqual([
    'local_or_sms_only',
    'queued_for_orvanta',
    'delivered_inside_orvanta',
  ]);
  // `toMatchObject` also compares the length of an array, so Ann has exactly one notice.
  expect((await ann.client.from('items').select().eq('owner_id', ann.id)).data).toMatchObject([
    { ...told, read: false },
  ]);

  await phone.sendCommandCenterAuditEvent(workspace, 'order_cancelled', 'Order cancelled');
  const reports = await bob.client.from('commander_audit_events').select();
  expect(reports.data).toMatchObject([{ eventType: 'order_cancelled', actorUid: bob.id }]);
});

test('a plan that only the phone knows reaches the client once, also after a lost answer', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  const order = await agreeOnOrder(ada, folake);
  const phone = await openWorkspacePhone(folake, 'business', loadPhone);
  const { workspace } = phone;
  // There is no title here, so the phone's own notice falls back to "Notification".
  const plan = {
    type: 'pickup_scheduled',
    sourceId: String(order?.id),
    action: { date: 'Friday' },
  };
  // Without an answer `save` rejects before `markDelivered`, so the notice keeps its queued status
  // and waits to be sent again.
  await losingAnswers(/\/items/, () =>
    phone.createNotification(workspace, { ...plan, clientUid: ada.id }),
  );
  const statusNow = () => phone.notifications.of(workspace).notificationCenter[0]?.status;
  expect(statusNow()).toBe('queued_for_orvanta');
  await workspace.refresh();
  await until(workspace, () => statusNow() === 'delivered_inside_orvanta');
  const heard = async () => (await pushesTo(ada)).filter(({ type }) => type === plan.type);
  await untilSo(async () => (await heard()).length > 0);
  await folake.upsertOrder({ ...order, status: 'cancelled' });
  await phone.createNotification(workspace, { ...plan, clientUid: ada.id });
  await untilSo(async () => (await pushesTo(ada))[0]?.type === 'order_cancelled');
  // One push in all: neither sending the notice again nor telling the same plan after the
  // cancellation adds another. Its title isn't the phone's "Notification", so the server words it.
  expect(await heard()).toMatchObject([{ title: 'Pickup Scheduled', orderId: order?.id }]);
});

const loadWorkspace = () => ({
  ...(require('@/areas/brovik/pushTargets') as typeof import('@/areas/brovik/pushTargets')),
  ...(require('@/platform/app/appState.memory') as typeof import('@/platform/app/appState.memory')),
  ...(require('../../orders/clientOrders') as typeof import('../../orders/clientOrders')),
  ...(require('../frame') as typeof import('../frame')),
});

test('a tap leads to the record, once its list has loaded', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  // The workspace asks how it is to be used.
  const tailor = await openWorkspacePhone(folake, null, loadWorkspace);
  const client = await openWorkspacePhone(ada, null, loadWorkspace);
  // Waits until the server has pushed this type, passes the push to its target, then brings the
  // app from the background to the front. A type without a target does nothing here, and the
  // `until` after the tap would fail.
  const tap = async (phone: typeof tailor, person: Person, type: string) => {
    const find = async () => (await pushesTo(person)).find((push) => push.type === type);
    await untilSo(async () => (await find()) !== undefined);
    phone.brovikTargets[type]?.((await find()) ?? {});
    phone.setAppPhase('background');
    phone.setAppPhase('active');
  };

  // Agreed on after both phones were opened, so the request may not be in the tailor's list yet
  // when the tap comes.
  const order = await agreeOnOrder(ada, folake);
  await tap(tailor, folake, 'brovik_job_request');
  const requestId = order?.jobRequestId;
  await until(
    tailor.workspace,
    () => tailor.frame.of(tailor.workspace).requestDetail === requestId,
  );

  await sendInvoice(folake, order!);
  await tap(client, ada, 'brovik_proforma_invoice');
  const invoiceId = `PI-${order?.id}`;
  await until(
    client.workspace,
    () => client.frame.of(client.workspace).clientProformaDetail === invoiceId,
  );

  // Reads the order afresh, since `order` dates from before the invoice.
  await folake.upsertOrder({ ...(await folake.getOrder(String(order?.id))), status: 'ready' });
  await tap(client, ada, 'order_ready');
  await until(
    client.workspace,
    () => client.clientOrders.of(client.workspace).selectedOrderId === order?.id,
  );
  // The tap on the order also has to close the invoice that the earlier tap opened, or it would
  // still be set here.
  expect(client.frame.of(client.workspace)).toMatchObject({
    activeTab: 'myOrders',
    clientProformaDetail: null,
  });
});
