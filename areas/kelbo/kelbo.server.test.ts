/*
 * Plays out Kelbo between a customer, the owner of a business and a helper appointed to it, each
 * with a phone that calls the server through the app's own client code. The setup signs them up,
 * founds the business and fills the variables that the tests share. The tests run in order on the
 * same server data, and some need what earlier ones left, such as a case given to the helper or a
 * permission put back. The last ones open a desk on a phone and wait for its store to change.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, sentPushes, signUpPerson } from '@/backend/testing/server';
import { untilSo } from '@/backend/testing/waiting';
import type { KelboActingContext, KelboAction } from '@/contract/kelbo/paths';

/**
 * `thread` stays apart because the client's enquiries module and the contract's both export
 * `submitEnquiry`. If both were spread, the later one would win, and the tests hand the contract's
 * path to `kelboRequest`. The modules are required when the function runs, not when the test file
 * is read.
 */
const load = () => ({
  thread: require('./network/enquiries') as typeof import('./network/enquiries'),
  ...(require('./workspace/kelbo') as typeof import('./workspace/kelbo')),
  ...(require('./workspace/workspace') as typeof import('./workspace/workspace')),
  ...(require('./workspace/desk') as typeof import('./workspace/desk')),
  ...(require('./network/handover') as typeof import('./network/handover')),
  ...(require('./service/kelboService') as typeof import('./service/kelboService')),
  ...(require('@/contract/kelbo/acting') as typeof import('@/contract/kelbo/acting')),
  ...(require('@/contract/kelbo/businesses') as typeof import('@/contract/kelbo/businesses')),
  ...(require('@/contract/kelbo/enquiries') as typeof import('@/contract/kelbo/enquiries')),
  ...(require('@/contract/kelbo/work') as typeof import('@/contract/kelbo/work')),
});

type Phone = ReturnType<typeof load>;

/**
 * Gives the same well-formed UUID for the same number, so a test can repeat a request or name an
 * earlier one. `uuidOf(12)` ends in `000000000012`.
 */
const uuidOf = (digit: number) => `00000000-0000-4000-8000-${String(digit).padStart(12, '0')}`;

let customer: Phone;
let owner: Phone;
let helper: Phone;
let helperPerson: Person;
let ownerPerson: Person;
let business: string;
let businessName: string;
/**
 * Anybody's phone can send this context. The server decides whether that person may act in it,
 * which is why the customer can try it too.
 */
let asBusiness: KelboActingContext;

/**
 * Spread into letters. Where a test needs another purpose or subject, it has to come after the
 * spread to win.
 */
const asked = {
  purpose: 'quotation',
  subject: 'Gowns for a wedding',
  message: 'Can you sew 45 gowns?',
};

beforeAll(async () => {
  // `Promise.all` keeps the order of the names, whoever is signed up first, so the three results
  // match customer, owner and helper.
  const [customerPerson, second, third] = await Promise.all(
    ['Chi Customer', 'Ola Owner', 'Hadiza Helper'].map(signUpPerson),
  );
  if (!customerPerson || !second || !third) throw new Error('People are missing.');
  [ownerPerson, helperPerson] = [second, third];
  // The id makes the name distinct. Dev actions find the business by this name, and the first test
  // picks out its pushes by it.
  businessName = `Stitches of ${ownerPerson.id}`;
  business = await runDevAction<string>('kelbo/found', ownerPerson.id, businessName);
  // What follows the colon is withheld, not granted: a later test expects `offer.negotiate` to be
  // missing from the helper's actions. The business has to be founded before anybody can be
  // appointed to it.
  await runDevAction('kelbo/appoint', helperPerson.id, `${businessName}: offer.negotiate`);
  asBusiness = { capacity: 'business-representative', actingBusinessId: business };
  customer = await createPhone(customerPerson, load);
  owner = await createPhone(ownerPerson, load);
  helper = await createPhone(helperPerson, load);
});

const inboxOf = (phone: Phone) => phone.actInKelboCapacity(asBusiness, phone.enquiryInbox);

const detailsFor = (phone: Phone, enquiryId: string) =>
  phone.actInKelboCapacity(asBusiness, phone.caseDetails, { enquiryId });

test('an enquiry reaches the queue for its purpose, is handed on there, and answered once', async () => {
  const { asOneself, actInKelboCapacity, enquirySubmit } = customer;
  // The owner sets up queues as oneself, not as the business. The spaces around the name are there
  // to show that it is stored trimmed.
  const routing = await owner.actInKelboCapacity(owner.asOneself, owner.addDepartment, {
    businessId: business,
    name: ' Bridal orders ',
  });
  const departmentId = routing.departments[0]?.id ?? '';
  expect(routing.departments).toEqual([{ id: departmentId, name: 'Bridal orders' }]);
  await owner.actInKelboCapacity(owner.asOneself, owner.setRoute, {
    businessId: business,
    purpose: 'quotation',
    departmentId,
  });

  // The second sending repeats the request id, the third has a new id with the same words. Both
  // must be recognised as the letter that has already arrived, so the inbox holds one enquiry.
  const letter = { businessId: business, requestId: uuidOf(1), ...asked };
  await actInKelboCapacity(asOneself, enquirySubmit, letter);
  await actInKelboCapacity(asOneself, enquirySubmit, letter);
  await actInKelboCapacity(asOneself, enquirySubmit, { ...letter, requestId: uuidOf(2) });
  const [enquiry, ...others] = await inboxOf(owner);
  expect(others).toEqual([]);
  if (!enquiry) throw new Error('The enquiry has not arrived.');
  const { id: enquiryId } = enquiry;

  // The helper is only in the general queue.
  expect(await inboxOf(helper)).toEqual([]);
  // The class comes from the helper's own phone, because `instanceof` fails against the same class
  // from another copy of the module.
  await expect(detailsFor(helper, enquiryId)).rejects.toBeInstanceOf(helper.KelboCapacityDenied);
  // Each call replaces the helper's queues instead of adding to them: after `General` alone the
  // bridal enquiry is out of sight again. Upper and lower case make no difference to the queue
  // names.
  const arrange = (queues: string) =>
    runDevAction('kelbo/arrange', helperPerson.id, `${businessName}: ${queues}`);
  await arrange('General, bridal orders');
  expect(await inboxOf(helper)).toHaveLength(1);
  await arrange('General');
  expect(await inboxOf(helper)).toEqual([]);

  const details = await detailsFor(owner, enquiryId);
  // Routing on arrival leaves the case at revision 1, which is the revision the transfers below
  // expect.
  expect(details).toMatchObject({ departmentName: 'Bridal orders', revision: 1, canReply: true });
  const move = {
    enquiryId,
    expectedRevision: 1,
    reason: 'She knows the family.',
    assigneeId: helperPerson.id,
  };
  // `changes` comes last and so wins over the fields before it. Without changes the case goes to
  // the general queue, which is what a null department means.
  const transfer = (changes: object) =>
    owner.actInKelboCapacity(asBusiness, owner.caseTransfer, {
      ...move,
      departmentId: null,
      ...changes,
    });
  // The helper answers only the general queue at this point, so the case can't be given to her in
  // the bridal one.
  await expect(transfer({ departmentId })).rejects.toThrow('does not answer enquiries');
  await expect(transfer({ reason: ' ' })).rejects.toThrow('Say why');
  // The two refused attempts have left the revision at 1, so this one goes through. It raises the
  // revision, and the same call is then refused because it still expects 1.
  await transfer({});
  await expect(transfer({})).rejects.toThrow('Somebody else has handled this case');

  const moved = await detailsFor(helper, enquiryId);
  expect(moved).toMatchObject({ departmentId: null, assigneeName: 'Hadiza Helper' });
  // The history runs from the oldest entry to the newest, and refused transfers leave no entry.
  expect(moved.history.map(({ action }) => action)).toEqual(['case.routed', 'case.transfer']);

  const reply = { enquiryId, message: 'Yes, ma.' };
  // A reply carries no request id, yet the same words sent twice on one enquiry must reach the
  // customer once.
  await helper.actInKelboCapacity(asBusiness, helper.enquiryReply, reply);
  await helper.actInKelboCapacity(asBusiness, helper.enquiryReply, reply);
  const thread = await actInKelboCapacity(asOneself, customer.enquiryThread, { enquiryId });
  expect(thread.map(({ message }) => message)).toEqual(['Yes, ma.']);
  const sent = await actInKelboCapacity(asOneself, customer.enquirySent);
  expect(sent).toMatchObject([{ id: enquiryId, status: 'responded' }]);

  const told = await sentPushes();
  // Keeps the pushes about this business and drops those without a body. They come newest first,
  // and the letter that was sent three times has told the owner's side only once.
  const bodies = told.flatMap(({ data: { body } }) => (body?.includes(businessName) ? [body] : []));
  expect(bodies).toEqual([
    `${businessName} has answered.`,
    `You answer the enquiry of Chi Customer to ${businessName}.`,
    `Chi Customer has written to ${businessName}.`,
  ]);
});

test('words that were changed after a lost answer take the place of the first, until they are read', async () => {
  const { actInKelboCapacity, asOneself, enquirySubmit } = customer;
  // The numbers after the subject are the requests this one takes the place of: `submit(13, '50
  // caps', 11, 12)` replaces requests 11 and 12.
  const submit = (id: number, subject: string, ...earlier: number[]) =>
    actInKelboCapacity(asOneself, enquirySubmit, {
      ...asked,
      businessId: business,
      requestId: uuidOf(id),
      replaces: earlier.map(uuidOf),
      subject,
    });
  // The inbox also holds enquiries of other tests, so only subjects ending in `caps` count here.
  const received = async () => {
    const enquiries = await inboxOf(owner);
    return enquiries.filter(({ subject }) => subject.endsWith('caps'));
  };
  await submit(11, '40 caps');
  // Request 12 takes the place of 11, and repeating it adds nothing, so a single enquiry with 45
  // caps is left.
  await submit(12, '45 caps', 11);
  await submit(12, '45 caps', 11);
  const [enquiry, ...others] = await received();
  expect([enquiry?.subject, others]).toEqual(['45 caps', []]);
  // Opening the conversation as the business counts as reading it. From then on 45 caps stays, and
  // request 13 arrives beside it, newest first, although it names 12 as replaced.
  await owner.actInKelboCapacity(asBusiness, owner.enquiryThread, { enquiryId: enquiry?.id ?? '' });
  await submit(13, '50 caps', 11, 12);
  expect((await received()).map(({ subject }) => subject)).toEqual(['50 caps', '45 caps']);
});

test('people act only for businesses that let them, and only within their permissions', async () => {
  const denied = customer.actInKelboCapacity(asBusiness, customer.enquiryInbox);
  await expect(denied).rejects.toBeInstanceOf(customer.KelboCapacityDenied);
  // The customer has no professional capacity, so even a list of her own enquiries is refused when
  // she asks for it in that one.
  await expect(
    customer.actInKelboCapacity({ capacity: 'professional' }, customer.enquirySent),
  ).rejects.toBeInstanceOf(customer.KelboCapacityDenied);
  // As herself the helper may not read the queue settings, though she may act for the business.
  // The owner changes them as oneself in the first test.
  await expect(
    helper.actInKelboCapacity(helper.asOneself, helper.workflowOf, { businessId: business }),
  ).rejects.toBeInstanceOf(helper.KelboCapacityDenied);

  const options = await helper.kelboRequest(helper.actingCapacity, {});
  expect(options).toMatchObject({ professional: false, companyContexts: [{ id: business }] });
  // This is the permission that was withheld when the helper was appointed.
  expect(options.businesses[0]?.actions).not.toContain('offer.negotiate');

  const own = owner.actInKelboCapacity(owner.asOneself, owner.enquirySubmit, {
    businessId: business,
    requestId: uuidOf(3),
    ...asked,
  });
  await expect(own).rejects.toThrow('your own business');

  // Each capacity keeps its own relationships: what the owner saves as oneself doesn't show up in
  // the list of the business.
  const { actInKelboCapacity, relationshipSave, relationshipList } = owner;
  const saved = { businessId: business, kind: 'save' };
  await actInKelboCapacity(owner.asOneself, relationshipSave, saved);
  expect(await actInKelboCapacity(owner.asOneself, relationshipList)).toHaveLength(1);
  expect(await actInKelboCapacity(asBusiness, relationshipList)).toEqual([]);
});

test('whoever may do nothing for a business reads none of its records', async () => {
  // Relies on the first test, which gave the helper a case. Without it there would be nothing here
  // that she could lose sight of.
  const [enquiry] = await inboxOf(helper);
  if (!enquiry) throw new Error('There is no enquiry.');
  const appoint = (refused: string) =>
    runDevAction('kelbo/appoint', helperPerson.id, `${businessName}: ${refused}`);
  // Appointing her again replaces what was withheld before, and now covers answering enquiries and
  // managing relationships too.
  await appoint('enquiry.submit, enquiry.respond, relationship.manage, offer.negotiate');
  const { enquirySent, relationshipList, workSales, workPurchases } = helper;
  // The actions take different fields, so the union and the cast let one function call them all.
  type Read = KelboAction<object, unknown> | KelboAction<{ enquiryId: string }, unknown>;
  const read = (action: Read, fields = {}) =>
    helper.actInKelboCapacity(asBusiness, action as KelboAction<object, unknown>, fields);
  // Gives the business a saved relationship, so that the helper's empty list below comes from her
  // permissions and not from a lack of records.
  await owner.actInKelboCapacity(asBusiness, owner.relationshipSave, {
    businessId: (await owner.kelboRequest(owner.publicBusinesses, {})).businesses[0]?.id ?? '',
    kind: 'save',
  });
  // Lists come back empty for her, while a single enquiry, asked for by its id further down, is
  // refused outright.
  for (const action of [enquirySent, relationshipList, workSales, workPurchases]) {
    expect(await read(action)).toEqual([]);
  }
  expect(await inboxOf(helper)).toEqual([]);
  for (const action of [helper.enquiryThread, helper.caseDetails]) {
    await expect(read(action, { enquiryId: enquiry.id })).rejects.toBeInstanceOf(
      helper.KelboCapacityDenied,
    );
  }
  // Puts back the permissions from the setup, because later tests need the helper to answer
  // enquiries again.
  await appoint('offer.negotiate');
});

test('the list names who takes care of a case, which goes back to its queue without them', async () => {
  const letter = { ...asked, purpose: 'general', subject: 'Whose case' };
  await customer.kelboRequest(customer.submitEnquiry, { to_business_id: business, ...letter });
  const read = async () => (await inboxOf(owner)).find(({ subject }) => subject === 'Whose case');
  const enquiryId = (await read())?.id ?? '';
  // The revision has to be the current one. The first assignment takes the case from 1 to 2, and
  // the second one expects 2.
  const assign = (assigneeId: string, expectedRevision: number) =>
    owner.actInKelboCapacity(asBusiness, owner.caseAssign, {
      enquiryId,
      expectedRevision,
      reason: '',
      assigneeId,
    });
  await assign(helperPerson.id, 1);
  expect(await read()).toMatchObject({ assignee_name: 'Hadiza Helper' });
  // The customer's own list leaves the name empty, even while the business sees who has the case.
  const sent = await customer.actInKelboCapacity(customer.asOneself, customer.enquirySent);
  expect(sent.find(({ id }) => id === enquiryId)).toMatchObject({ assignee_name: '' });
  await runDevAction('kelbo/dismiss', helperPerson.id, businessName);
  expect(await read()).toMatchObject({ assignee_name: '' });
  const { handlers } = await detailsFor(owner, enquiryId);
  // With the helper dismissed, the first handler left is the owner. Revision 2 is still accepted,
  // so the dismissal hasn't changed it.
  await assign(handlers[0]?.id ?? '', 2);
  expect(await read()).toMatchObject({ assignee_name: 'Ola Owner' });
  // The helper has to be back in the business for the tests that follow.
  await runDevAction('kelbo/appoint', helperPerson.id, `${businessName}: offer.negotiate`);
});

test('where no capacity can be chosen, people see all that is theirs, and nothing else', async () => {
  const letter = { ...asked, purpose: 'general', subject: 'Opening hours' };
  await customer.kelboRequest(customer.submitEnquiry, { to_business_id: business, ...letter });
  // Sent without a capacity, so the server goes by what belongs to the person: the owner finds the
  // enquiries of the business, while the helper gets none.
  const received = await owner.kelboRequest(owner.receivedEnquiries, {});
  const enquiry = received.find(({ subject }) => subject === 'Opening hours');
  if (!enquiry) throw new Error('The enquiry has not arrived.');
  const { id: enquiryId } = enquiry;
  const reply = { enquiryId, message: 'From nine to five.' };
  // The customer may read the conversation, but can't answer her own enquiry in the name of the
  // business.
  await expect(customer.kelboRequest(customer.replyToEnquiry, reply)).rejects.toThrow(
    'Only the business',
  );
  await owner.kelboRequest(owner.replyToEnquiry, reply);
  expect(await customer.kelboRequest(customer.enquiryResponses, { enquiryId })).toMatchObject([
    { message: 'From nine to five.' },
  ]);

  // The helper only reads it when acting for the business.
  expect(await helper.kelboRequest(helper.receivedEnquiries, {})).toEqual([]);
  await expect(helper.kelboRequest(helper.enquiryResponses, { enquiryId })).rejects.toThrow(
    'not there any more',
  );
});

test('a suspended business still reads what it has received, but answers nothing', async () => {
  const ownerPerson = await signUpPerson('Sade Suspended');
  const sade = await createPhone(ownerPerson, load);
  // Founded for this test alone, so that suspending it leaves the shared business open for the
  // others.
  const closed = await runDevAction<string>('kelbo/found', ownerPerson.id, `${ownerPerson.id} Ltd`);
  await customer.kelboRequest(customer.submitEnquiry, { to_business_id: closed, ...asked });
  const [enquiry] = await sade.kelboRequest(sade.receivedEnquiries, {});
  if (!enquiry) throw new Error('The enquiry has not arrived.');
  await runDevAction('kelbo-office/suspend', closed);

  const reply = { enquiryId: enquiry.id, message: 'Pay me first.' };
  await expect(sade.kelboRequest(sade.replyToEnquiry, reply)).rejects.toThrow('is suspended');
  const acting = { capacity: 'business-representative', actingBusinessId: closed } as const;
  // Acting for the suspended business is refused even for reading. Without a capacity the owner
  // still gets the conversation, and its being empty also shows that the refused reply wasn't
  // stored.
  await expect(sade.actInKelboCapacity(acting, sade.enquiryInbox)).rejects.toThrow('is suspended');
  expect(await sade.kelboRequest(sade.enquiryResponses, { enquiryId: enquiry.id })).toEqual([]);
});

/** What somebody sees who acts for the business in Clients & Relations. */
async function openDeskOf(phone: Phone, { id }: Person) {
  const kelbo = phone.openKelbo(id);
  const { companyContexts } = await phone.kelboRequest(phone.actingCapacity, {});
  // Makes the choice of capacity directly in the store. The first company is enough, as the owner
  // and the helper each act for just one.
  kelbo.store.setState({ choice: 'Representative', business: companyContexts[0] });
  const workspace = phone.openWorkspace(kelbo, 'cr-home');
  await workspace.loadCompanies();
  // `identityIn` works from the workspace state as it is at this moment, so the companies are
  // loaded first.
  const desk = phone.openDesk(workspace, workspace.identityIn(workspace.store.getState()));
  await phone.openDestination(desk, 'Enquiries');
  await desk.load();
  return desk;
}

test('an open list shows by itself what others do, and what could not be loaded', async () => {
  const desk = await openDeskOf(owner, ownerPerson);
  // `open` starts the desk following the server and returns the function that ends it, which the
  // test has to call once it is done.
  const close = desk.open();
  const subjects = () => desk.store.getState().received.map(({ subject }) => subject);
  const letter = { ...asked, purpose: 'general', subject: 'While she looks' };
  await customer.kelboRequest(customer.submitEnquiry, { to_business_id: business, ...letter });
  // Nothing here asks the desk to load again; the new enquiry has to appear by itself.
  await untilSo(() => subjects().includes('While she looks'));

  const network = globalThis.fetch;
  // Every request fails from here on, until the real `fetch` is put back. The desk must then
  // recover without another call to `load`, and still have its list.
  globalThis.fetch = async () => Promise.reject(new TypeError('Network request failed'));
  await desk.load();
  expect(desk.store.getState().failures).toContain('Incoming Enquiries');
  globalThis.fetch = network;
  await untilSo(() => desk.store.getState().failures.length === 0);
  expect(subjects()).toContain('While she looks');
  close();
});

test('an open list shows by itself that the business is suspended, and when that has ended', async () => {
  const desk = await openDeskOf(helper, helperPerson);
  const close = desk.open();
  await runDevAction('kelbo-office/suspend', business);
  await untilSo(() => desk.store.getState().refusal.includes('is suspended'));
  // Approving ends the suspension, which the open desk has to notice by itself. The next test
  // needs the business open as well.
  await runDevAction('kelbo-office/approve', business);
  await untilSo(() => desk.store.getState().refusal === '');
  close();
});

test('whoever hands on two cases, or opens two that were moved, keeps the list', async () => {
  const name = 'Complaints';
  const routing = await owner.actInKelboCapacity(owner.asOneself, owner.addDepartment, {
    businessId: business,
    name,
  });
  const departmentId = routing.departments.find((one) => one.name === name)?.id ?? null;
  const subjects = ['First', 'Second', 'Third', 'Fourth', 'Fifth'];
  for (const subject of subjects) {
    const letter = { ...asked, purpose: 'general', subject };
    await customer.kelboRequest(customer.submitEnquiry, { to_business_id: business, ...letter });
  }
  const desk = await openDeskOf(helper, helperPerson);
  // Somebody who answers a named queue, and so can take a case in the new one. The helper is only
  // in the general queue.
  const [me] = await ownersOf(desk.store.getState().received[0]?.id ?? '');
  const seen = () => desk.store.getState();
  const caseOf = (subject: string) => {
    const found = seen().received.find((enquiry) => enquiry.subject === subject);
    if (!found) throw new Error(`${subject} is missing.`);
    return found;
  };
  const handover = {
    mode: 'transfer',
    departmentId,
    assigneeId: me ?? '',
    reason: 'Hers',
  } as const;
  // After each transfer the case is out of the helper's reach, so loading it again is refused and
  // the notice says where it went. Finding the second case afterwards shows that the list is still
  // there.
  for (const subject of ['First', 'Second']) {
    await helper.thread.openEnquiryThread(desk, caseOf(subject), 'received');
    const { details } = helper.thread.threadOf(desk).getState();
    if (!details) throw new Error('The case did not open.');
    await helper.handOn(desk, details, handover, () => true);
    expect(seen()).toMatchObject({ refusal: '', selection: null });
    expect(seen().notice).toContain('The case moved outside your queue.');
  }

  // Taken from the list before the owner moves the cases, so that the helper then opens entries
  // that are out of date.
  const moved = ['Third', 'Fourth'].map(caseOf);
  for (const { id: enquiryId } of moved) {
    await owner.actInKelboCapacity(asBusiness, owner.caseTransfer, {
      enquiryId,
      expectedRevision: 1,
      reason: 'Mine',
      assigneeId: me ?? '',
      departmentId,
    });
  }
  for (const enquiry of moved) await helper.thread.openEnquiryThread(desk, enquiry, 'received');
  expect(seen().refusal).toBe('');
  expect(seen().received.map(({ subject }) => subject)).toContain('Fifth');
});

/** Who answers in all queues. */
async function ownersOf(enquiryId: string): Promise<string[]> {
  // Handlers are listed with the queue they answer in, and null is the general one. Whoever is
  // only in the general queue is left out.
  const { handlers } = await detailsFor(owner, enquiryId);
  return handlers.filter(({ departmentId }) => departmentId !== null).map(({ id }) => id);
}
