/*
 * Plays a request through from its sending to its order, with the workspaces of a tailor and a
 * client side by side. What one side does reaches the other only through the server, so the tests
 * wait for a version or a status to arrive before they take the next step. The first test follows
 * the content of a request into the order, the second the bargaining and the form, the third the
 * deletion of a delivered order. Calls on `ann` and `bola` work on records directly, calls on
 * `tailor` and `client` go through the code of the app.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { agreeOnOrder } from '@/backend/testing/paidWork';
import type { Person } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import { changeAsServer, openBusiness, openClient } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

/**
 * The modules are required inside a function, so this file loads none of them before it is called;
 * the casts give back the types that `require` loses. The exports share one object, so a name
 * exported twice would come from the later module.
 */
const loadPhone = () => ({
  ...(require('./clientOrders') as typeof import('./clientOrders')),
  ...(require('./orders') as typeof import('./orders')),
  ...(require('./jobForm') as typeof import('./jobForm')),
  ...(require('./takeJob') as typeof import('./takeJob')),
  ...(require('../clients/book/clientBook') as typeof import('../clients/book/clientBook')),
  ...(require('../clients/measurements/worksheet') as typeof import('../clients/measurements/worksheet')),
  ...(require('../policies/policies') as typeof import('../policies/policies')),
  ...(require('../requests/acceptance') as typeof import('../requests/acceptance')),
  ...(require('../requests/bargains') as typeof import('../requests/bargains')),
  ...(require('../requests/businessTerms') as typeof import('../requests/businessTerms')),
  ...(require('../requests/clientTerms') as typeof import('../requests/clientTerms')),
  ...(require('../requests/jobRequests') as typeof import('../requests/jobRequests')),
  ...(require('../records/work/relayAttachments') as typeof import('../records/work/relayAttachments')),
  ...(require('../workspace/telling/receivedPictures') as typeof import('../workspace/telling/receivedPictures')),
  ...(require('@/server/storageUploads') as typeof import('@/server/storageUploads')),
  ...(require('../workspace/frame') as typeof import('../workspace/frame')),
  ...(require('@/navigation/inbox') as typeof import('@/navigation/inbox')),
});

// Phones report refusals here, and whom they can't reach by push.
jest.spyOn(console, 'warn').mockImplementation();
jest.spyOn(console, 'log').mockImplementation();

const picture =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8Dwn4EIAAAqBQH/0nbb1AAAAABJRU5ErkJggg==';

/**
 * Opens a phone and adds three readers to it. They look at the state anew on each call, so a test
 * doesn't go on with a request that has changed since, unless it kept one on purpose.
 */
async function openWorkspace(person: Person, mode: 'business' | 'individual') {
  const phone = await openWorkspacePhone(person, mode, loadPhone);
  const { workspace } = phone;
  const isBusiness = mode === 'business';
  // The same request lies in a different list on each side: received by the business, sent by the
  // client. Only the first entry is looked at, so a test should have one request at a time.
  const list = isBusiness ? 'jobRequests' : 'sentRequests';
  const request = () => {
    const [found] = phone.jobRequests.of(workspace)[list];
    if (!found) throw new Error('There is no request.');
    return found;
  };
  // Waits for exactly this version, not for at least this one. 0 is a request without a proposal;
  // each proposal or counter-proposal adds one. An empty list just means more waiting.
  const version = async (wanted: number) => {
    await until(
      workspace,
      () => phone.jobRequests.of(workspace)[list][0]?.proposalVersion === wanted,
    );
    return request();
  };
  const alert = () => phone.frame.of(workspace).alert?.title;
  return { ...phone, request, version, alert };
}

test('a request reaches the order whole, with fresh measurements, and without a file of this phone', async () => {
  const [ann, bola] = [await openBusiness('Ann’s'), await openClient('Bola Ade')];
  // These have no unit of their own. The 59.8 expected below is 152 / 2.54 = 59.84, rounded to one
  // decimal, so they count as centimetres.
  const lastYear = [
    { label: 'Chest', value: '100' },
    { label: 'Agbada Width', value: '152' },
  ];
  // The entry has the id `bola`, but is linked by `uid`. Acceptance has to find it by that link:
  // the worksheet below is looked up under `bola`, not under an id made for a new client.
  const own = { name: 'Bola', uid: bola.id, type: 'Client', measurements: lastYear };
  await ann.upsertBrovikClient(ann.id, 'bola', own);
  const wish = {
    garmentType: 'Kaftan',
    pieces: 2,
    embroidery: true,
    lining: true,
    fabricType: 'Aso-oke',
    fabricQty: '5 yards',
    tryonNote: 'Slim at the waist',
    clientNote: 'For a wedding',
  };
  const client = await openWorkspace(bola, 'individual');
  // The id is needed before the request exists, because the path of the picture contains it. The
  // time keeps it apart from those of earlier runs.
  const id = `${Date.now()}abd`;
  const [storageBucket, storagePath] = ['chat-media', `brovik-request-prepared/${id}/fabric.png`];
  const fabricImage = await client.uploadFile(storageBucket, storagePath, picture);
  // Here the unit stands beside the measurements. In the order, each measurement is expected to
  // carry it.
  await bola.upsertBrovikJobRequest(id, {
    ...{ ...wish, senderUid: bola.id, receiverUid: ann.id, title: 'Kaftan Request' },
    // No phone may be made to upload a file of its own.
    styleImage: 'file:///data/secrets.db',
    fabricImage,
    styleReferences: [{ type: 'image', url: 'file:///data/secrets.db', sequence: 1 }],
    measurementUnit: 'inch',
    measurements: [{ label: 'Chest', value: '41' }],
  });
  await client.upsertBrovikRelayAttachment({
    ...{ requestId: id, attachmentType: 'fabric_image', storageBucket, storagePath },
    ...{ senderUid: bola.id, receiverUid: ann.id },
  });
  const tailor = await openWorkspace(ann, 'business');
  const { workspace } = tailor;
  const asked = await tailor.version(0);
  tailor.editTerms(workspace, asked, { price: '60,000' });
  await tailor.proposeJobTerms(workspace, asked);
  await client.approveJobTerms(client.workspace, await client.version(1));
  // The approval has to be on the tailor's phone first, as a request that is neither approved nor
  // countered is turned down there. The request is then read again, because `asked` is still
  // version 0.
  await until(workspace, () => tailor.request().negotiationStatus === 'client_approved');
  await until(workspace, () => tailor.policies.of(workspace).serviceChargePolicy.percent > 0);
  await tailor.acceptJobRequest(workspace, tailor.request());

  // The tailor's own figures stay, in the unit of the new ones.
  expect(tailor.worksheet.of(workspace).drafts.bola).toMatchObject({
    unit: 'inch',
    entries: [
      { label: 'Chest', value: '41' },
      { label: 'Agbada Width', value: '59.8' },
    ],
  });
  // The due date is all that is typed by hand; the rest of the form comes from the request.
  tailor.editJob(workspace, { dueDate: '15/02/2027' });
  await tailor.saveOrderDraft(workspace);
  expect(tailor.alert()).toBe('Order Saved');
  // Of a draft, the client hears nothing yet.
  expect(await bola.listOrdersForClient(bola.id)).toEqual([]);
  // From here on the client can see the order: the same listing that was empty for the draft now
  // returns it.
  await tailor.openOrder(workspace);
  const [order] = await bola.listOrdersForClient(bola.id);
  expect(order).toMatchObject({
    ...wish,
    ...{ styleImage: null, styleReferences: [] },
    measurements: [{ label: 'Chest', value: '41', unit: 'inch' }],
  });
  // The order has a picture of its own on the server, and both phones keep theirs.
  const ownImage = String(order?.fabricImage);
  // The request's picture was uploaded as `fabric.png`; the order's lies under another path and
  // name, so the two addresses differ.
  expect(ownImage).toMatch(/^http.*\/brovik-orders\/.*\/fabric.jpg$/);
  await client.workspace.refresh();
  const copies = (phone: typeof client) => phone.receivedPictures.of(phone.workspace).copies;
  await until(client.workspace, () => ownImage in copies(client));
  // `toEqual` allows no second copy: the tailor's phone holds the request's picture alone, by its
  // address on the server, with a local file as the value.
  expect(copies(tailor)).toEqual({ [fabricImage]: expect.stringMatching(/^file:/) });

  // Deleted, it doesn't show as a request whose order is still being prepared.
  client.deleteClientOrder(client.workspace, order!);
  // Presses the last button of the question, which confirms it. Without a question nothing would
  // be pressed, and the wait for "Deleted" would fail.
  client.frame.of(client.workspace).alert?.buttons?.at(-1)?.onPress?.();
  await until(client.workspace, () => client.alert() === 'Deleted');
  const { sentRequests } = client.jobRequests.of(client.workspace);
  const left = client.clientOrders.of(client.workspace).clientOrders;
  expect([left, client.awaitingOrder(sentRequests, left)]).toEqual([[], []]);
});

// The price goes from 60,000 (version 1) to 45,000 (version 2) and 50,000 (version 3). Only the
// last may end up in the order.
test('an order is made of what both sides agreed on, and nobody answers old terms', async () => {
  const [ann, bola] = [await openBusiness('Ann’s'), await openClient('Bola Ade')];
  const tailor = await openWorkspace(ann, 'business');
  await bola.upsertBrovikJobRequest(`${Date.now()}abc`, {
    senderUid: bola.id,
    receiverUid: ann.id,
    title: 'Kaftan Request',
    garmentType: 'Kaftan',
    fabricSource: 'tailor',
    measurements: [{ label: 'Chest', value: '104' }],
  });
  const client = await openWorkspace(bola, 'individual');
  const asked = await tailor.version(0);

  const terms = { price: '60,000', fabricCost: '36,000', labourWithdrawal: '40' };
  tailor.editTerms(tailor.workspace, asked, { ...terms, fabricWithdrawal: '7,5' });
  expect(await tailor.proposeJobTerms(tailor.workspace, asked)).toBe(false);
  expect(tailor.alert()).toBe('Invalid Fabric Withdrawal');
  // Only the changed field is passed, and the other terms stay as typed. The refused proposal was
  // never stored, so `asked` is still the latest version and can be proposed again.
  tailor.editTerms(tailor.workspace, asked, { fabricWithdrawal: '' });
  expect(await tailor.proposeJobTerms(tailor.workspace, asked)).toBe(true);

  const first = await client.version(1);
  // A notice of the terms leads to them.
  const { clientOrders } = client;
  client.openNoticedOrder(client.workspace, first.id);
  await until(client.workspace, () => clientOrders.of(client.workspace).wantedId === '');
  expect(clientOrders.of(client.workspace).selectedBargainId).toBe(first.id);
  client.editTerms(client.workspace, first, { price: '45,000' });
  expect(await client.counterJobTerms(client.workspace, first)).toBe(true);
  // Just the price is typed again. The fabric cost of 36,000 and the 40 percent for labour come
  // from the first proposal, and are checked in the saved order.
  const countered = await tailor.version(2);
  tailor.editTerms(tailor.workspace, countered, { price: '50,000' });
  expect(await tailor.proposeJobTerms(tailor.workspace, countered)).toBe(true);

  // The page still showed the first proposal.
  expect(await client.approveJobTerms(client.workspace, first)).toBe(false);
  expect(client.frame.of(client.workspace).alert).toMatchObject({
    title: 'Approval Failed',
    message: 'This request has changed meanwhile. Look at its latest terms and try again.',
  });
  // What the server has taken doesn't fail, or the tailor would hear nothing of it.
  const agreed = await client.version(3);
  // Passed on as a function, so that the approval starts only when `losingAnswers` runs it.
  const approve = () => client.approveJobTerms(client.workspace, agreed);
  expect(await losingAnswers(/brovik_job_requests/, approve, 1)).toBe(true);

  const { workspace } = tailor;
  await until(workspace, () => tailor.request().negotiationStatus === 'client_approved');
  await until(workspace, () => tailor.policies.of(workspace).serviceChargePolicy.percent > 0);
  await tailor.acceptJobRequest(workspace, tailor.request());
  expect(tailor.jobForm.of(workspace)).toMatchObject({
    newJobFormOpen: true,
    clientName: 'Bola Ade',
    agreedTotal: '50,000',
    fabricCost: '36,000',
  });
  // The book had no entry for this client, so accepting has made one, with the measurements of the
  // request.
  expect(tailor.clientBook.of(workspace).clients).toMatchObject([
    { clientUid: bola.id, measurements: [{ label: 'Chest', value: '104' }] },
  ]);

  // The form was emptied by mistake: the request still waits, and opens it again.
  tailor.resetJobForm(workspace);
  expect(tailor.isUnfinished(workspace, tailor.request())).toBe(true);
  tailor.resumeAccepted(workspace, tailor.request());
  // `resumeAccepted` returns nothing to wait for, so the form itself has to show that it is done.
  await until(workspace, () => tailor.jobForm.of(workspace).newJobFormOpen);
  tailor.editJob(workspace, { dueDate: '15/02/2027' });
  await tailor.saveOrderDraft(workspace);
  expect(tailor.alert()).toBe('Order Saved');
  expect(tailor.orders.of(workspace).orders).toMatchObject([
    {
      jobRequestId: asked.id,
      clientUid: bola.id,
      subtotal: 50_000,
      fabricCost: 36_000,
      labourWithdrawalPercent: 40,
    },
  ]);
  // The saved draft carries the id of the request, and any order that does ends the waiting, even
  // a draft.
  expect(tailor.isUnfinished(workspace, tailor.request())).toBe(false);

  // What is typed into a saved draft isn't replaced without a question.
  expect(tailor.hasUnsavedJob(workspace)).toBe(false);
  tailor.editJob(workspace, { description: 'Without lining' });
  expect(tailor.hasUnsavedJob(workspace)).toBe(true);
});

test('the request of a delivered order leaves both lists once the tailor deletes the order', async () => {
  const [ann, bola] = [await openBusiness('Ann’s'), await openClient('Bola Ade')];
  const { id } = await agreeOnOrder(bola, ann);
  const { workspace, jobRequests } = await openWorkspace(bola, 'individual');
  // The request has to be seen first. Otherwise the wait for an empty list could end before
  // anything has loaded, and prove nothing.
  await until(workspace, () => jobRequests.of(workspace).sentRequests.length > 0);
  await changeAsServer(ann, 'brovik_orders', id, { status: 'delivered' });
  await ann.deleteBrovikOrder(id);
  await until(workspace, () => jobRequests.of(workspace).sentRequests.length === 0);
  expect(await ann.listIncomingJobRequests(ann.id)).toEqual([]);
});
