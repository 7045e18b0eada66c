import { askApi, signUpPerson } from '@/backend/testing/server';
import { openBusiness } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

const loadPhone = () => ({
  ...(require('../../records/work/jobRequests') as typeof import('../../records/work/jobRequests')),
  ...(require('./notifications') as typeof import('./notifications')),
  ...(require('./history') as typeof import('./history')),
  ...(require('./pushes') as typeof import('./pushes')),
});

// They tell of the stranger.
jest.spyOn(console, 'log').mockImplementation();
jest.spyOn(console, 'warn').mockImplementation();

test('a client’s request reaches the business as push and notice, and a stranger hears nothing', async () => {
  const [ann, bob, eve] = [
    await openBusiness('Ann’s'),
    await signUpPerson('Bob Client'),
    await signUpPerson('Eve'),
  ];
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
  const { notificationCenter } = phone.notifications.of(workspace);
  expect(notificationCenter.map(({ status }) => status)).toEqual([
    'local_or_sms_only',
    'queued_for_orvanta',
    'delivered_inside_orvanta',
  ]);
  expect((await ann.client.from('items').select().eq('owner_id', ann.id)).data).toMatchObject([
    { ...told, read: false },
  ]);

  await phone.sendCommandCenterAuditEvent(workspace, 'order_cancelled', 'Order cancelled');
  const reports = await bob.client.from('commander_audit_events').select();
  expect(reports.data).toMatchObject([{ eventType: 'order_cancelled', actorUid: bob.id }]);
});
