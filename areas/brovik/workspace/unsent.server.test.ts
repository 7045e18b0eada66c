/*
 * Checks that nothing people have typed gets lost between the phone and the server. Changes are
 * made while a phone is offline, while `fetch` fails or while storage answers with an error, and
 * in the meantime another phone or the server may change the same record. The tests then follow
 * the change through the queue in `unsent`: it waits, is sent again, or is refused and shown in an
 * alert. What counts in the end is what the server has stored, so nearly every test closes by
 * reading it there.
 */
import type { Person } from '@/backend/testing/server';
import { until, untilSo } from '@/backend/testing/waiting';
import { type Business, changeAsServer, openBusiness } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

const loadPhone = () => ({
  ...(require('../clients/book/clientBook') as typeof import('../clients/book/clientBook')),
  ...(require('../clients/measurements/worksheet') as typeof import('../clients/measurements/worksheet')),
  ...(require('../orders/changeOrder') as typeof import('../orders/changeOrder')),
  ...(require('../orders/editOrder') as typeof import('../orders/editOrder')),
  ...(require('../orders/notes') as typeof import('../orders/notes')),
  ...(require('../orders/orders') as typeof import('../orders/orders')),
  ...(require('../orders/statuses') as typeof import('../orders/statuses')),
  ...(require('../workshop/staff') as typeof import('../workshop/staff')),
  ...(require('./frame') as typeof import('./frame')),
  ...(require('./unsent') as typeof import('./unsent')),
  ...(require('@/server/storageUploads') as typeof import('@/server/storageUploads')),
  ...(require('@/store/appStore') as typeof import('@/store/appStore')),
});

// Phones report here whom they can't reach by push.
jest.spyOn(console, 'log').mockImplementation();

/**
 * Returns only when clients, staff and orders have loaded, since the tests read records such as
 * `orders[0]` straight from the phone's lists.
 */
async function open(person: Person) {
  const phone = await openWorkspacePhone(person, 'business', loadPhone);
  const { workspace } = phone;
  const loaders = [phone.clientBookLoader, phone.staffLoader, phone.ordersLoader];
  await until(workspace, () => loaders.every((loader) => loader.hasLoaded(workspace)));
  // Only the last argument varies: person and token stay the same, so the phone is offline without
  // being signed out.
  const setOnline = (isOnline: boolean) =>
    phone.useAppStore.getState().setOnlineSessionState(person.id, person.token, false, isOnline);
  return { ...phone, setOnline };
}

type Phone = Awaited<ReturnType<typeof open>>;

/**
 * The code is the same for everybody, so two phones that each add a member collide on it.
 */
const addMember = ({ workspace, ...phone }: Phone, name: string) => {
  phone.editStaffForm(workspace, { name, code: 'T1' });
  return phone.saveStaffProfile(workspace);
};

/**
 * One row of the table below: what `home` does offline, what `shop` does meanwhile, how the alert
 * has to begin, and what the server holds once `home` has tried again.
 */
interface Refusal {
  what: string;
  /** Without a network, and before the other phone. */
  type: (phone: Phone) => unknown;
  other: (phone: Phone) => unknown;
  says: string;
  /** What the other phone does about it. */
  mend?: (phone: Phone) => unknown;
  /** After "Try Again". */
  stored: (owner: Business) => Promise<unknown>;
  expected: unknown;
}

/**
 * Two rows share this. In one the order is still gone when `home` tries again, in the other `shop`
 * has stored a new one under the same id.
 */
const noteOnDeleted: Omit<Refusal, 'what' | 'expected'> = {
  type({ workspace, ...phone }) {
    const { id } = phone.orders.of(workspace).orders[0]!;
    phone.typeNote(workspace, id, 'Loose sleeves');
    return phone.addProductionNote(workspace, id);
  },
  other: ({ workspace, ...phone }) =>
    phone.removeRecord(workspace, phone.orderChanges, phone.orders.of(workspace).orders[0]!.id),
  says: 'BM-7: This order has been deleted on another phone.',
  // The id is made from the owner's, while the "BM-7" in the alert is the order's serial number.
  stored: ({ id, ...owner }) => owner.getOrder(`BM-${id}`),
};

test.each<Refusal>([
  {
    what: 'measurements of a client whom another phone has deleted',
    type({ workspace, ...phone }) {
      phone.enterValue(workspace, phone.findClient(workspace, 'C1')!, 'Waist', '88');
      return phone.saveMeasurementsToClient(workspace, 'C1');
    },
    other: (phone) => phone.removeClient(phone.workspace, 'C1'),
    says: 'Bola Ade: This client has been deleted on another phone.',
    // Trying again has to bring back the whole client and not just the 88 for the waist: name,
    // phone and the hip's 96 are expected as well.
    stored: ({ id, ...owner }) => owner.findBrovikClient(id, 'C1'),
    expected: {
      ...{ fullName: 'Bola Ade', phone: '+2348031234567' },
      measurements: [{ value: '88' }, { value: '96' }],
    },
  },
  {
    what: 'a member of staff whose code another phone has given meanwhile',
    type: (phone) => addMember(phone, 'Musa'),
    other: (phone) => addMember(phone, 'Chidi'),
    says: 'Musa: The code T1 belongs to Chidi already. Choose another one.',
    // Trying again doesn't insist on the taken code. Chidi keeps T1, and Musa is stored with one
    // that starts with "STAFF-".
    stored: ({ id, ...owner }) => owner.listBrovikStaff(id),
    expected: [
      { name: 'Chidi', code: 'T1' },
      { name: 'Musa', code: expect.stringMatching(/^STAFF-/) },
    ],
  },
  {
    ...noteOnDeleted,
    what: 'a note on an order that another phone has deleted',
    expected: { status: 'sewing', productionNotes: [{ note: 'Loose sleeves' }] },
  },
  {
    ...noteOnDeleted,
    what: 'a note on an order that another phone has deleted, and taken again',
    // The new order has the same id but a subtotal of 30,000 instead of 20,000. That figure has to
    // survive, so `home` may add its note but not write its older copy over the rest.
    mend({ workspace, ...phone }) {
      const sides = { id: `BM-${workspace.me}`, businessUid: workspace.me, createdAt: Date.now() };
      const order = phone.completeOrder({ ...sides, status: 'sewing', subtotal: 30_000 });
      return phone.saveRecord(workspace, phone.orderChanges, order);
    },
    expected: { subtotal: 30_000, productionNotes: [{ note: 'Loose sleeves' }] },
  },
  {
    what: 'what was edited of an order that another phone has cancelled',
    type({ workspace, ...phone }) {
      phone.openScheduleEditor(workspace, phone.orders.of(workspace).orders[0]!);
      phone.scheduleEditor.change(workspace, { description: 'Wine, with gold thread' });
      return phone.saveOrderSchedule(workspace);
    },
    other: ({ workspace, ...phone }) =>
      phone.cancelOrder(workspace, phone.orders.of(workspace).orders[0]!.id),
    says: 'BM-7: This order is cancelled by now. Reopen it first, then change it.',
    // Reopening gives the status `in_progress`. `home` typed while it was `sewing`, and that older
    // status must not come back with the description.
    mend: ({ workspace, ...phone }) =>
      phone.reopenOrder(workspace, phone.orders.of(workspace).orders[0]!.id),
    stored: ({ id, ...owner }) => owner.getOrder(`BM-${id}`),
    expected: { status: 'in_progress', description: 'Wine, with gold thread' },
  },
])('the phone keeps $what', async ({ type, other, says, mend, stored, expected }) => {
  const owner = await openBusiness('Folake Couture');
  await owner.upsertBrovikClient(owner.id, 'C1', {
    ...{ name: 'Bola Ade', phone: '+2348031234567' },
    measurements: [
      { label: 'Waist', value: '', unit: 'cm' },
      { label: 'Hip', value: '96', unit: 'cm' },
    ],
  });
  await owner.upsertBrovikOrder(`BM-${owner.id}`, {
    ...{ serialNo: 'BM-7', status: 'sewing', dueDate: '15/02/2027', subtotal: 20_000 },
  });
  // Both phones load before `home` goes offline, so `home` still shows the record that `shop` then
  // deletes or changes.
  const [home, shop] = [await open(owner), await open(owner)];
  home.setOnline(false);
  await type(home);
  // Clears what typing may have left, so that the alert awaited below is a new one.
  home.frame.change(home.workspace, { alert: null });
  // Members of staff are told apart by the millisecond.
  const typedAt = Date.now();
  await untilSo(() => Date.now() > typedAt);
  await other(shop);
  home.setOnline(true);
  const alert = () => home.frame.of(home.workspace).alert;
  await until(home.workspace, () => alert()?.message.startsWith(says) === true);
  const [again, later] = alert()!.buttons;
  // Putting the decision off closes the alert but must not drop the change: `again`, taken from
  // the same alert, has to work afterwards.
  later?.onPress?.();
  expect(alert()).toBeNull();
  if (mend) {
    await mend(shop);
    // `home` has to know what `shop` has mended before it tries again.
    await home.workspace.refresh();
  }
  again?.onPress?.();
  // An empty `changes` isn't enough, because a refused change leaves that list too and moves to
  // `refused`.
  const isDone = ({ changes, refused }: ReturnType<typeof home.unsent.of>) =>
    !changes.length && !refused.length;
  await until(home.workspace, () => isDone(home.unsent.of(home.workspace)));
  expect(await stored(owner)).toMatchObject(expected as object);
});

test('whoever decides later about one change still hears of the next that is refused', async () => {
  const owner = await openBusiness('Folake Couture');
  // The names equal the ids, so the start of an alert tells which client it is about.
  for (const id of ['C1', 'C2']) await owner.upsertBrovikClient(owner.id, id, { name: id });
  const [home, shop] = [await open(owner), await open(owner)];
  const alert = () => home.frame.of(home.workspace).alert;
  for (const id of ['C1', 'C2']) {
    home.setOnline(false);
    await home.saveClient(home.workspace, id, { notes: 'Loose sleeves' });
    await shop.removeClient(shop.workspace, id);
    home.setOnline(true);
    await until(home.workspace, () => alert()?.message.startsWith(id) === true);
    // The second button puts the decision off, so C1 is still in `refused` when C2 is refused.
    // `reportRefusal` then sets `isPutOff` back to false, so that C2 is heard of at once.
    alert()!.buttons[1]?.onPress?.();
  }
});

test('what waits is still sent if the server refuses what was added to it', async () => {
  const owner = await openBusiness('Folake Couture');
  const id = `BM-${owner.id}`;
  await owner.upsertBrovikOrder(id, { status: 'sewing', dueDate: '15/02/2027', subtotal: 20_000 });
  const { workspace, ...phone } = await open(owner);
  const { fetch } = globalThis;
  // The phone stays online here, so sending is really tried. It fails as a network error, which
  // `isRefusal` doesn't take for an answer, and the note stays in the queue.
  globalThis.fetch = () => Promise.reject(new TypeError('Network request failed'));
  phone.typeNote(workspace, id, 'Loose sleeves');
  await phone.addProductionNote(workspace, id).finally(() => {
    globalThis.fetch = fetch;
  });
  await changeAsServer(owner, 'brovik_orders', id, { status: 'cancelled' });
  // The phone may have heard of the cancellation by now, so the editor is given the earlier
  // status.
  phone.openScheduleEditor(workspace, { ...phone.orderOf(workspace, id)!, status: 'sewing' });
  phone.scheduleEditor.change(workspace, { description: 'Wine, with gold thread' });
  // The description is joined with the waiting note into one change, and the server refuses both
  // together. `waitAgain` then puts the note back alone.
  expect(await phone.saveOrderSchedule(workspace)).toBe(false);
  await until(workspace, () => !phone.unsent.of(workspace).changes.length);
  expect(await owner.getOrder(id)).toMatchObject({ productionNotes: [{ note: 'Loose sleeves' }] });
});

// None of these ends a change: 500 lies outside the range from 400 to 499 that `isRefusal` takes
// as final, and 401 and 429 are among `passingStatuses`.
test.each([
  ['GET', 500],
  ['POST', 500],
  ['POST', 401],
  ['POST', 429],
])('an order waits when storage answers a %s with %d', async (method, status) => {
  const owner = await openBusiness('Folake Couture');
  const { workspace, ...phone } = await open(owner);
  const [bucket, path] = ['chat-media', `brovik-request-prepared/${owner.id}/fabric.png`];
  // Uploaded before `fetch` is replaced, so the error can only hit what storing the order asks of
  // storage.
  const fabricImage = await phone.uploadFile(bucket, path, 'data:image/png;base64,QQ==');
  const order = phone.completeOrder({ id: `BM-${owner.id}`, garmentType: 'Agbada', fabricImage });
  const { fetch } = globalThis;
  let failures = 0;
  globalThis.fetch = async (input, init) => {
    const isFile = String(input).includes('/storage/v1/object/');
    // Only the first matching request fails. Later ones pass, so the refresh below can send the
    // order.
    if (!isFile || (init?.method ?? 'GET') !== method || failures) return fetch(input, init);
    failures += 1;
    return new Response('{"message":"No"}', { status });
  };
  try {
    expect(await phone.storeOrder(workspace, order)).toBe('waiting');
    await workspace.refresh();
  } finally {
    globalThis.fetch = fetch;
  }
  // Proves that storage was really asked with this method, and that the order didn't wait for some
  // other reason.
  expect(failures).toBe(1);
  expect(await owner.listBrovikOrders(owner.id)).toMatchObject([{ garmentType: 'Agbada' }]);
});
