/*
 * Plays deals between a customer and a business against a test server, from the enquiry through
 * quotation, bargain and agreement to the signed contract. Each of four people gets a phone of
 * their own, and helpers bring a deal to a certain stage, from which the tests go on. The people
 * and the business are shared in module variables, so tests that count turns, pushes or list
 * entries call `meet` first for a fresh cast. Most steps send the version or revision that the
 * caller has seen, and the server refuses an outdated one.
 */
import { createPhone } from '@/backend/testing/phone';
import {
  askApi,
  type Person,
  pushesTo,
  runDevAction,
  signUpPerson,
} from '@/backend/testing/server';
import { untilSo } from '@/backend/testing/waiting';
import type { KelboActingContext, KelboAction } from '@/contract/kelbo/paths';
import type { OfferedTerms } from '@/contract/kelbo/terms';
import type { DealSelection } from '../workspace/desk';

/**
 * Handed to createPhone, so the modules are required when it runs and not when this file is
 * imported. The exports are merged into one flat object, in which a name exported twice would come
 * from the later module.
 */
const load = () => ({
  ...(require('../service/kelboService') as typeof import('../service/kelboService')),
  ...(require('@/contract/kelbo/acting') as typeof import('@/contract/kelbo/acting')),
  ...(require('@/contract/kelbo/businesses') as typeof import('@/contract/kelbo/businesses')),
  ...(require('@/contract/kelbo/enquiries') as typeof import('@/contract/kelbo/enquiries')),
  ...(require('@/contract/kelbo/quotations') as typeof import('@/contract/kelbo/quotations')),
  ...(require('@/contract/kelbo/bargains') as typeof import('@/contract/kelbo/bargains')),
  ...(require('@/contract/kelbo/agreements') as typeof import('@/contract/kelbo/agreements')),
  ...(require('@/contract/kelbo/work') as typeof import('@/contract/kelbo/work')),
});

type Phone = ReturnType<typeof load>;

let people: Person[];
let customer: Phone;
let owner: Phone;
let helper: Phone;
let witness: Phone;
let business: string;
let asBusiness: KelboActingContext;

/**
 * The order of the four names decides the roles: customer, owner, helper and witness. What follows
 * the colon in an appointment is withheld from the representative, so the helper starts without
 * the right to negotiate. A second call replaces the cast for all later tests, and phones or sides
 * kept from before still belong to the old one.
 */
async function meet() {
  people = await Promise.all(['Chi', 'Ola', 'Hadiza', 'Wale'].map(signUpPerson));
  const [, ola, hadiza] = people as [Person, Person, Person];
  const name = `Stitches of ${ola.id}`;
  business = await runDevAction<string>('kelbo/found', ola.id, name);
  await runDevAction('kelbo/appoint', hadiza.id, `${name}: offer.negotiate`);
  asBusiness = { capacity: 'business-representative', actingBusinessId: business };
  [customer, owner, helper, witness] = (await Promise.all(
    people.map((person) => createPhone(person, load)),
  )) as [Phone, Phone, Phone, Phone];
}

beforeAll(meet);

const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();

/**
 * Valid terms, of which a test changes what it needs. A change replaces a whole field, so new
 * lines drop both items here. The total is 45 × (2,850,000 + 300,000) = 141,750,000 in minor
 * units, which the tests write as 45 × 3,150,000.
 */
const termsOf = (changes: Partial<OfferedTerms> = {}): OfferedTerms => ({
  scope: '45 gowns',
  deliveryTerms: 'Half on order',
  currency: 'NGN',
  expiresAt: inAnHour(),
  lines: [
    { label: 'Gown', quantity: 45, unitAmountMinor: 2_850_000 },
    { label: 'Gele', quantity: 45, unitAmountMinor: 300_000 },
  ],
  ...changes,
});

const requestId = () => crypto.randomUUID();

/** Asks for each side of one deal. */
function sidesOf(caseId: string) {
  // Fixes the phone, the capacity and the side first, so that a test gives only the action and its
  // fields. The case and the side are sent under two names each, so that one helper serves all the
  // actions. The fields are spread last and can replace any of the defaults, for example the
  // request id when a test repeats a request.
  const asked =
    (phone: Phone, acting: KelboActingContext, side: 'buyer' | 'provider') =>
    <Request extends object, Reply>(action: KelboAction<Request, Reply>, fields: object = {}) =>
      phone.actInKelboCapacity(acting, action as KelboAction<object, Reply>, {
        enquiryId: caseId,
        perspective: side,
        caseId,
        side,
        requestId: requestId(),
        ...fields,
      });
  // The helper acts for the business like the owner, but from another account. The witness acts as
  // a private person, and the buyer's side is merely what their requests name.
  return {
    buyer: asked(customer, customer.asOneself, 'buyer'),
    provider: asked(owner, asBusiness, 'provider'),
    helper: asked(helper, asBusiness, 'provider'),
    witness: asked(witness, witness.asOneself, 'buyer'),
  };
}

async function askForPrice(subject: string): Promise<string> {
  await customer.actInKelboCapacity(customer.asOneself, customer.enquirySubmit, {
    businessId: business,
    requestId: requestId(),
    purpose: 'general',
    subject,
    message: 'How much?',
  });
  // The enquiry is found again by its subject, so one customer must not use the same subject
  // twice: `find` would take whichever comes first.
  const sent = await customer.actInKelboCapacity(customer.asOneself, customer.enquirySent);
  return sent.find((enquiry) => enquiry.subject === subject)?.id ?? '';
}

/** A deal whose quotation the buyer can answer. */
async function quote(subject: string) {
  const sides = sidesOf(await askForPrice(subject));
  // Revision 0 means that there is no draft yet. Saving makes it 1, and issuing must name that 1,
  // so nobody issues a draft that was changed after they read it.
  await sides.provider(owner.quoteSave, { expectedRevision: 0, terms: termsOf() });
  await sides.provider(owner.quoteIssue, { expectedRevision: 1 });
  return sides;
}

/** A deal with an agreement draft. */
async function draft(subject: string) {
  const sides = await quote(subject);
  // Version 0 says that no offer has been made so far, and the quotation's version 1 is what the
  // bargain starts from. The provider's opening offer thereby becomes version 1, which the buyer
  // accepts next.
  const start = { expectedVersion: 0, quoteVersion: 1, expiresAt: inAnHour() };
  await sides.provider(owner.bargainStart, start);
  await sides.buyer(customer.bargainAccept, { expectedVersion: 1 });
  // Creating an agreement takes the version and hash of the accepted offer, so they are read back
  // first.
  const { offerVersion, offerHash } = await sides.buyer(customer.agreementDetails);
  const made = await sides.buyer(customer.createAgreement, { offerVersion, offerHash });
  // Later steps send these three back to say which text the person has read. A hash or a version
  // that no longer fits is refused with "The agreement changed."
  const { agreementId, agreementVersion, contentHash } = made;
  return {
    ...sides,
    offer: { offerVersion, offerHash },
    shown: { agreementId, agreementVersion, contentHash, confirmed: true },
  };
}

test('a quotation is private until it is issued, and is decided on once', async () => {
  const { buyer, provider, helper: colleague } = sidesOf(await askForPrice('Quotation'));
  // Sent twice with the same request id. The repeat is taken for the same request, so it isn't
  // refused for expecting revision 0, and the revision afterwards is 1 and not 2.
  const first = { requestId: requestId(), expectedRevision: 0, terms: termsOf() };
  await provider(owner.quoteSave, first);
  await provider(owner.quoteSave, first);
  expect(await provider(owner.quoteDetails)).toMatchObject({
    revision: 1,
    canEdit: true,
    currency: 'NGN',
    draft: { amountMinor: 45 * 3_150_000 },
  });
  // Expects 0 as well, but with a new request id, so it counts as a second person's outdated
  // change.
  await expect(
    provider(owner.quoteSave, { expectedRevision: 0, terms: termsOf({ scope: 'Older' }) }),
  ).rejects.toThrow('Somebody else has changed this draft.');
  expect(await buyer(customer.quoteDetails)).toMatchObject({ draft: null, versions: [] });
  // She may read it, but not negotiate.
  expect(await colleague(helper.quoteDetails)).toMatchObject({ canEdit: false, draft: null });
  await expect(colleague(helper.quoteIssue, { expectedRevision: 1 })).rejects.toBeInstanceOf(
    helper.KelboCapacityDenied,
  );
  const [, { id: owned } = { id: '' }, { id: appointed } = { id: '' }] = people;
  // A new appointment replaces the rights withheld by the last one. With all four withheld the
  // helper can't even read the quotation, while without `offer.negotiate` alone she could still
  // read it above.
  const appoint = (refused: string) =>
    runDevAction('kelbo/appoint', appointed, `Stitches of ${owned}: ${refused}`);
  await appoint('enquiry.submit, enquiry.respond, relationship.manage, offer.negotiate');
  await expect(colleague(helper.quoteDetails)).rejects.toThrow('not open to you');
  // Puts the helper back as `meet` appointed her, because the next tests use the same people.
  await appoint('offer.negotiate');

  // Issuing raises the revision just as saving does: 1 is saved, 2 issued, 3 saved again. The
  // issued quotations are counted separately, as versions 1 and 2, and the buyer names those.
  await provider(owner.quoteIssue, { expectedRevision: 1 });
  await provider(owner.quoteSave, { expectedRevision: 2, terms: termsOf({ scope: '46 gowns' }) });
  await provider(owner.quoteIssue, { expectedRevision: 3 });
  await expect(buyer(customer.quoteAccept, { expectedVersion: 1 })).rejects.toThrow('newer');
  await buyer(customer.quoteAccept, { expectedVersion: 2 });
  await expect(buyer(customer.quoteDecline, { expectedVersion: 2 })).rejects.toThrow('not open');
  const { versions, canDecide } = await buyer(customer.quoteDetails);
  // Newest first: version 2 was accepted, and version 1 was superseded when version 2 was issued.
  expect(versions.map(({ status }) => status)).toEqual(['accepted', 'superseded']);
  expect(canDecide).toBe(false);
});

// Each row spoils one field of valid terms and names a part of the expected message. In the last
// one the unit price is still a safe integer, and only twice that, 18,014,398,509,481,982, is more
// than a number can count exactly.
test.each([
  ['no items', { lines: [] }, 'items'],
  ['another currency', { currency: 'USD' }, 'in NGN'],
  ['a past expiry', { expiresAt: '2020-01-01T00:00:00.000Z' }, 'later time'],
  [
    'a total that can’t be counted',
    { lines: [{ label: 'Gold', quantity: 2, unitAmountMinor: Number.MAX_SAFE_INTEGER }] },
    'too large',
  ],
])('terms with %s are refused', async (name, changes, message) => {
  // The row's name is the subject, which keeps the enquiries of the rows apart.
  const { provider } = sidesOf(await askForPrice(name));
  const terms = termsOf(changes);
  await expect(provider(owner.quoteSave, { expectedRevision: 0, terms })).rejects.toThrow(message);
});

test('the sides of a bargain answer each other, each to the offer that it has seen', async () => {
  const { buyer, provider } = await quote('Bargain');
  // A deal is listed from its quotation on, before anyone has made an offer. The check looks for
  // one entry among others, since this customer also has the deals of earlier tests.
  expect(await buyer(customer.bargainList)).toContainEqual(
    expect.objectContaining({
      subject: 'Bargain',
      status: 'quotation',
      partner: expect.stringMatching(/^Stitches/),
    }),
  );
  const start = { expectedVersion: 0, quoteVersion: 1, expiresAt: inAnHour() };
  await provider(owner.bargainStart, start);
  // The buyer sends the same start, which still expects version 0, but the provider's offer is
  // version 1 by now.
  await expect(buyer(customer.bargainStart, start)).rejects.toThrow('newer offer');
  // An offer is answered by the other side. Its maker can only withdraw it, as the flags below
  // show.
  await expect(provider(owner.bargainAccept, { expectedVersion: 1 })).rejects.toThrow('not open');
  expect(await provider(owner.bargainDetails)).toMatchObject({
    canStart: false,
    canCounter: false,
    canRespond: false,
    canWithdraw: true,
  });

  const cheaper = termsOf({ lines: [{ label: 'Gown', quantity: 45, unitAmountMinor: 2_700_000 }] });
  // The counter-offer answers version 1 and becomes version 2, which is then the provider's to
  // reject.
  await buyer(customer.bargainCounter, { expectedVersion: 1, terms: cheaper });
  await provider(owner.bargainReject, { expectedVersion: 2 });
  expect(await buyer(customer.bargainDetails)).toMatchObject({ canStart: true });
  // Versions keep counting when a round ends without a deal. After the rejected 2 this start makes
  // 3, which is withdrawn, and the next one makes 4, which is accepted. The spread comes first, so
  // that the later `expectedVersion` replaces its 0.
  await buyer(customer.bargainStart, { ...start, expectedVersion: 2 });
  await buyer(customer.bargainWithdraw, { expectedVersion: 3 });
  await buyer(customer.bargainStart, { ...start, expectedVersion: 3 });
  await provider(owner.bargainAccept, { expectedVersion: 4 });
  const { versions, acceptedOffer, canStart } = await buyer(customer.bargainDetails);
  // Newest first, from version 4 down to 1. The provider's opening offer is superseded because the
  // buyer's counter-offer took its place.
  expect(versions.map(({ status, side }) => `${side} ${status}`)).toEqual([
    'buyer accepted',
    'buyer withdrawn',
    'buyer rejected',
    'provider superseded',
  ]);
  expect([acceptedOffer, canStart]).toEqual([{ version: 4 }, false]);
  // The agreed price can't be replaced by a quotation any more.
  expect(await provider(owner.quoteDetails)).toMatchObject({ canEdit: false });
});

test('an agreement is signed, witnessed from outside, and makes the work of both sides', async () => {
  const { buyer, provider, helper: colleague, witness: outside, shown } = await draft('Contract');
  // Signing needs the same side's approval first, and the buyer hasn't approved yet.
  await expect(buyer(customer.signAgreement, shown)).rejects.toThrow('can’t be signed');
  await expect(
    buyer(customer.approveAgreement, { ...shown, contentHash: 'another' }),
  ).rejects.toThrow('The agreement changed.');
  await expect(colleague(helper.approveAgreement, shown)).rejects.toBeInstanceOf(
    helper.KelboCapacityDenied,
  );
  await buyer(customer.approveAgreement, shown);
  await buyer(customer.signAgreement, shown);
  const [chi, ola, hadiza, wale] = people.map(({ id }) => id);
  // The phone and the capacity that act are those bound in `side`. The action may therefore come
  // from the customer's phone even when the provider nominates. Without a user id the field is
  // undefined.
  const nominate = (side: typeof buyer, witnessUserId?: string) =>
    side(customer.nominateWitness, { ...shown, witnessUserId });
  // Only the buyer has signed so far. The same nomination succeeds below, once the provider has
  // signed too.
  await expect(nominate(buyer, wale)).rejects.toThrow('can’t be named now');
  await provider(owner.approveAgreement, shown);
  await provider(owner.signAgreement, shown);
  // The two signers and a representative of the business all belong to a side, so none of them can
  // be the witness.
  for (const partial of [chi, ola, hadiza]) {
    await expect(nominate(buyer, partial)).rejects.toThrow('neither side');
  }
  await nominate(buyer, wale);
  // One side's choice isn't enough. The provider can see whom the buyer named, but the witness's
  // own list stays empty until the provider names the same person.
  const named = { buyerWitness: 'Wale', providerWitness: '' };
  expect(await provider(owner.completionStateOf)).toMatchObject(named);
  expect(await outside(witness.witnessList)).toEqual([]);
  expect(await nominate(provider, wale)).toMatchObject({ matchedWitness: true });
  // The witness is agreed on but hasn't signed, and the contract can't be finalized before that.
  await expect(provider(owner.finalizeAgreement, shown)).rejects.toThrow('can’t be finalized');

  expect(await outside(witness.witnessList)).toMatchObject([{ witnessed: false }]);
  await expect(buyer(customer.witnessSign, shown)).rejects.toThrow('not the witness');
  const witnessed = await outside(witness.witnessSign, shown);
  expect(witnessed.signers.map(({ name }) => name)).toEqual(['Chi', 'Ola']);
  expect(witnessed.canWitness).toBe(false);
  // Both press at once, and read the same.
  const [final, same] = await Promise.all(
    [provider, buyer].map((side) => side(customer.finalizeAgreement, shown)),
  );
  expect(same?.ledmorId).toBe(final?.ledmorId);
  // The pattern asks for at least one character. Without it, two empty ids would pass the
  // comparison above.
  expect(final).toMatchObject({ canFinalize: false, ledmorId: expect.stringMatching(/./) });
  expect(await buyer(customer.agreementDetails)).toMatchObject({ status: 'executed' });
  const [bought] = await buyer(customer.workPurchases);
  const [sold] = await provider(owner.workSales);
  // Both sides get the same work, and each sees the other as its partner. The amount is that of
  // the quotation, 141,750,000, since the bargain was accepted without a counter-offer.
  const work = { title: 'Contract', amount_minor: 45 * 3_150_000, currency: 'NGN' };
  expect(bought).toMatchObject({ ...work, partner: expect.stringContaining('Stitches') });
  expect(sold).toMatchObject({ ...work, partner: 'Chi' });
});

test('nobody signs during a review, and a declined draft is followed by a new version', async () => {
  const { buyer, provider, shown, offer } = await draft('Review');
  await buyer(customer.approveAgreement, shown);
  // The buyer has already approved, so it is the pending review alone that keeps them from signing
  // below.
  await provider(owner.requestReview, { ...shown, reason: ' The dates? ' });
  expect(await buyer(customer.partyStateOf)).toMatchObject({ ccStatus: 'pending', canSign: false });
  await expect(buyer(customer.signAgreement, shown)).rejects.toThrow('can’t be signed');
  await runDevAction('kelbo-agreements/decline', shown.agreementId, 'No date.');
  expect(await buyer(customer.reviewState)).toEqual({
    review: { status: 'rejected', agreementVersion: 1, decisionReason: 'No date.' },
  });
  // The new draft is made from the same accepted offer. It keeps the agreement's id and moves on
  // to version 2.
  const next = await provider(owner.createAgreement, offer);
  expect(next).toMatchObject({ agreementId: shown.agreementId, agreementVersion: 2 });
  // The other side makes the same one.
  expect(await buyer(customer.createAgreement, offer)).toMatchObject({ agreementVersion: 2 });
  // `shown` still names version 1, so the buyer must read and approve version 2 anew.
  await expect(buyer(customer.approveAgreement, shown)).rejects.toThrow('The agreement changed.');
});

test('each side hears what waits for it, and nobody of their own steps', async () => {
  await meet();
  const { buyer, provider, witness: outside, shown } = await draft('Told');
  for (const side of [buyer, provider]) await side(customer.approveAgreement, shown);
  await buyer(customer.signAgreement, shown);
  // Signs a second time on purpose: the owner must still be told "Contract to Sign" only once.
  await buyer(customer.signAgreement, shown);
  await provider(owner.signAgreement, shown);
  const [chi, ola, , wale] = people as [Person, Person, Person, Person];
  for (const side of [buyer, provider]) {
    await side(customer.nominateWitness, { ...shown, witnessUserId: wale.id });
  }
  await outside(witness.witnessSign, shown);
  // Reversed, so that the titles stand in the order in which the events happened.
  const told = async () =>
    Promise.all(
      [chi, ola, wale].map(async (person) =>
        (await pushesTo(person)).map(({ title }) => title).reverse(),
      ),
    );
  // Pushes can arrive after the replies to the steps that cause them. Eight are expected, 3 for
  // the customer, 4 for the owner and 1 for the witness, so this waits for more than 7.
  await untilSo(async () => (await told()).flat().length > 7);
  // Approvals are told to nobody, and a step isn't announced to the side that took it: the owner's
  // signature appears in no list, and the customer's only in the owner's.
  expect(await told()).toEqual([
    ['New Quotation', 'New Offer', 'Contract Witnessed'],
    ['New Enquiry', 'Offer Accepted', 'Contract to Sign', 'Contract Witnessed'],
    ['Contract to Witness'],
  ]);
});

test('nobody signs for both sides', async () => {
  await meet();
  const { buyer, provider, shown } = await draft('With oneself');
  for (const side of [buyer, provider]) await side(customer.approveAgreement, shown);
  await buyer(customer.signAgreement, shown);
  const [chi, ola] = people as [Person, Person];
  // Nothing is withheld here, so the customer has every right to sign for the business. The
  // refusal below rests on the person, who has signed as the buyer, and not on a missing right.
  await runDevAction('kelbo/appoint', chi.id, `Stitches of ${ola.id}`);
  const { caseId } = await buyer(customer.agreementDetails);
  const forBusiness = { ...shown, caseId, side: 'provider' } as const;
  await expect(
    customer.actInKelboCapacity(asBusiness, customer.signAgreement, {
      ...forBusiness,
      confirmed: true,
    }),
  ).rejects.toThrow('You have signed for the other side.');
  // The refused attempt leaves the provider's signature open for the owner.
  expect(await provider(owner.signAgreement, shown)).toMatchObject({ canSign: false });
});

test('after a declined review both sides bargain again, and the new terms are the next version', async () => {
  const { buyer, provider, shown } = await draft('Again');
  // An accepted offer closes the bargain, and it takes the declined review to open it again.
  expect(await buyer(customer.bargainDetails)).toMatchObject({ canStart: false });
  await provider(owner.requestReview, { ...shown, reason: 'Too dear?' });
  await runDevAction('kelbo-agreements/decline', shown.agreementId, 'Name a lower price.');

  // Counting goes on from the accepted version 1: the buyer's start makes 2, the provider's
  // counter-offer 3, and the buyer accepts 3.
  const start = { expectedVersion: 1, quoteVersion: 1, expiresAt: inAnHour() };
  await buyer(customer.bargainStart, start);
  // While they bargain, nobody repeats the declined terms.
  expect(await provider(owner.agreementDetails)).toMatchObject({ canCreate: false });
  const cheaper = termsOf({ lines: [{ label: 'Gown', quantity: 45, unitAmountMinor: 2_000_000 }] });
  await provider(owner.bargainCounter, { expectedVersion: 2, terms: cheaper });
  await buyer(customer.bargainAccept, { expectedVersion: 3 });
  const accepted = await provider(owner.agreementDetails);
  // The declined draft belongs to the old terms, so there is no current agreement until someone
  // creates one from offer 3. That is also why the old approval finds no draft.
  expect(accepted).toMatchObject({ agreementId: '', canCreate: true, offerVersion: 3 });
  await expect(buyer(customer.approveAgreement, shown)).rejects.toThrow('no agreement draft');
  const { offerVersion, offerHash } = accepted;
  // The agreement keeps its id across the new bargain, and its version 2 holds the lower total, 45
  // × 2,000,000 = 90,000,000.
  expect(await buyer(customer.createAgreement, { offerVersion, offerHash })).toMatchObject({
    agreementId: shown.agreementId,
    agreementVersion: 2,
    terms: { amountMinor: 45 * 2_000_000 },
  });
});

test('each side reads in how many cases it is their turn', async () => {
  await meet();
  const turns = async () => {
    // `business` is the owner's reply in here and hides the business id of the same name outside.
    const [own, business] = await Promise.all(
      [customer, owner].map((phone) => phone.kelboRequest(phone.actingCapacity, {})),
    );
    // The first number is the customer's own count, the second that of the owner's first business.
    // A reply without a business gives undefined, which fails the comparisons.
    return [own?.waiting?.personal, business?.companyContexts[0]?.waiting];
  };
  const asked = sidesOf(await askForPrice('Opening hours'));
  expect(await turns()).toEqual([0, 1]);
  await asked.provider(owner.enquiryReply, { message: 'From nine to five.' });
  expect(await turns()).toEqual([0, 0]);
  // A quotation passes the turn to the buyer, and accepting it passes the turn back to the
  // business. The first deal counts for neither side, since its enquiry has been answered.
  const { buyer, provider } = await quote('Waiting');
  expect(await turns()).toEqual([1, 0]);
  await buyer(customer.quoteAccept, { expectedVersion: 1 });
  expect(await turns()).toEqual([0, 1]);
  const start = { expectedVersion: 0, quoteVersion: 1, expiresAt: inAnHour() };
  await provider(owner.bargainStart, start);
  expect(await turns()).toEqual([1, 0]);
  expect(await buyer(customer.bargainList)).toMatchObject([{ isOwnTurn: true }]);
  await buyer(customer.bargainAccept, { expectedVersion: 1 });
  const { offerVersion, offerHash } = await buyer(customer.agreementDetails);
  const made = await buyer(customer.createAgreement, { offerVersion, offerHash });
  // A new draft waits for both sides at once. The buyer's part ends with approving and signing,
  // which leaves [0, 1].
  expect(await turns()).toEqual([1, 1]);
  const { agreementId, agreementVersion, contentHash } = made;
  const shown = { agreementId, agreementVersion, contentHash, confirmed: true };
  await buyer(customer.approveAgreement, shown);
  await buyer(customer.signAgreement, shown);
  expect(await turns()).toEqual([0, 1]);
  // The contract still lacks the provider's signature, but with a suspended business it is
  // nobody's turn.
  await runDevAction('kelbo-office/suspend', business);
  expect(await turns()).toEqual([0, 0]);
});

test('an expired quotation waits for a new one', async () => {
  await meet();
  const sides = sidesOf(await askForPrice('Late'));
  // Must still lie ahead when the terms are saved, since a past expiry is refused, yet be close
  // enough for the test to wait for it.
  const expiresAt = new Date(Date.now() + 400).toISOString();
  await sides.provider(owner.quoteSave, { expectedRevision: 0, terms: termsOf({ expiresAt }) });
  await sides.provider(owner.quoteIssue, { expectedRevision: 1 });
  const waiting = async () =>
    (await owner.kelboRequest(owner.actingCapacity, {})).companyContexts[0]?.waiting;
  // Nobody acts here. An issued quotation waits for the buyer, and it is the passing of its expiry
  // alone that moves the turn to the business.
  await untilSo(async () => (await waiting()) === 1);
});

test('a dismissed representative reads the version that they have signed, and nothing later', async () => {
  await meet();
  const [, ola, hadiza] = people as [Person, Person, Person];
  const name = `Stitches of ${ola.id}`;
  // Appointed again without a colon, so nothing is withheld and the helper may approve and sign
  // for the business.
  await runDevAction('kelbo/appoint', hadiza.id, name);
  const { buyer, provider, helper: colleague, shown } = await draft('Signed by Hadiza');
  await colleague(helper.approveAgreement, shown);
  await colleague(helper.signAgreement, shown);
  await provider(owner.requestReview, { ...shown, reason: 'Too dear?' });
  await runDevAction('kelbo-agreements/decline', shown.agreementId, 'Name a lower price.');
  // Dismissed after signing version 1 and before the new bargain, so that all that follows is
  // later than her signature.
  await runDevAction('kelbo/dismiss', hadiza.id, name);
  const cheaper = termsOf({ lines: [{ label: 'Gown', quantity: 45, unitAmountMinor: 2_000_000 }] });
  const start = { expectedVersion: 1, quoteVersion: 1, expiresAt: inAnHour() };
  await buyer(customer.bargainStart, start);
  await provider(owner.bargainCounter, { expectedVersion: 2, terms: cheaper });
  await buyer(customer.bargainAccept, { expectedVersion: 3 });
  const { offerVersion, offerHash, caseId } = await provider(owner.agreementDetails);
  await provider(owner.createAgreement, { offerVersion, offerHash });

  // No longer a representative, she asks as a private person, but still names the provider's side,
  // for which she signed.
  const own: DealSelection = { caseId, side: 'provider' };
  const read = <Reply>(action: KelboAction<DealSelection, Reply>) =>
    helper.actInKelboCapacity(helper.asOneself, action, own);
  // Version 2 exists by now with a total of 45 × 2,000,000. She still gets version 1 with its old
  // total.
  expect(await read(helper.agreementDetails)).toMatchObject({
    agreementVersion: 1,
    terms: { amountMinor: 45 * 3_150_000 },
  });
  // Three offers were made in all: the one behind version 1, the buyer's new start and the
  // provider's counter-offer. She sees only the first.
  expect((await read(helper.bargainDetails)).versions).toHaveLength(1);
});

test('an enquiry stays as it is once a price was quoted for it', async () => {
  const { actInKelboCapacity, asOneself, enquirySubmit } = customer;
  const first = requestId();
  // `replaces` lists the request ids of earlier enquiries that the new one is meant to take the
  // place of.
  const ask = (id: string, subject: string, replaces: string[]) =>
    actInKelboCapacity(asOneself, enquirySubmit, {
      businessId: business,
      requestId: id,
      replaces,
      purpose: 'general',
      subject,
      message: 'How much?',
    });
  await ask(first, '40 caps', []);
  const sent = () => actInKelboCapacity(asOneself, customer.enquirySent);
  const enquiryId = (await sent()).find(({ subject }) => subject === '40 caps')?.id ?? '';
  const { provider } = sidesOf(enquiryId);
  await provider(owner.quoteSave, { expectedRevision: 0, terms: termsOf() });
  // Asks to replace the first enquiry, for which a price has been saved. A draft is enough for
  // that: the quotation was never issued, and the subject stays "40 caps".
  await ask(requestId(), '400 caps', [first]);
  expect((await sent()).find(({ id }) => id === enquiryId)?.subject).toBe('40 caps');
});

test('nothing new is agreed with a revoked business, and both sides read why', async () => {
  await meet();
  const { buyer } = await quote('Revoked');
  const signed = await draft('Signed');
  // One side approves and signs before the other begins, so a signature needs only the approval of
  // its own side.
  for (const side of [signed.buyer, signed.provider]) {
    await side(customer.approveAgreement, signed.shown);
    await side(customer.signAgreement, signed.shown);
  }
  await runDevAction('kelbo-office/revoke', business);
  const why = 'no longer registered with Orvanta';
  expect(await buyer(customer.quoteDetails)).toMatchObject({
    canDecide: false,
    closedBecause: expect.stringContaining(why),
  });
  await expect(buyer(customer.quoteAccept, { expectedVersion: 1 })).rejects.toThrow(why);
  // What both have signed holds, and can be witnessed. Nobody acts for the business, but its signer keeps it.
  expect(await signed.buyer(customer.completionStateOf)).toMatchObject({ canNominate: true });
  const kept = await owner.actInKelboCapacity(owner.asOneself, owner.agreementList);
  expect(kept).toMatchObject([{ subject: 'Signed', side: 'provider' }]);
  // The defaults are there for the types, as the list could be empty. The check above has already
  // made sure of its one entry.
  const { caseId = '', side = 'provider' } = kept[0] ?? {};
  expect(
    await owner.actInKelboCapacity(owner.asOneself, owner.agreementDetails, { caseId, side }),
  ).toMatchObject({ agreementId: signed.shown.agreementId, canCreate: false });
});

test.each(['buyer', 'provider'] as const)(
  'a contract outlives the account of its %s, and nothing else does',
  async (leaver) => {
    await meet();
    const [chi, ola] = people as [Person, Person];
    // Four deals at different stages: an agreement draft, a contract signed by both, a bare
    // enquiry and an open quotation. The checks below tell which of them hold up the deletion, and
    // which survive it.
    await draft('Unsigned');
    const { buyer, provider, shown } = await draft('Contract');
    await askForPrice('Only asked');
    const quoted = await quote('Quoted');
    for (const side of [buyer, provider]) {
      await side(customer.approveAgreement, shown);
      await side(customer.signAgreement, shown);
    }
    const { token } = leaver === 'buyer' ? chi : ola;
    const open = await askApi('/push/account/open-affairs', { token });
    // Neither the signed contract nor the bare enquiry counts as open. The owner has one more
    // entry, for the business itself.
    expect(open.reply.affairs).toEqual([
      '1 contract that is not signed yet',
      '1 quotation or offer that waits for an answer',
      ...(leaver === 'provider' ? ['1 business that you have registered on Kelbo'] : []),
    ]);
    const deletion = await askApi('/push/account/delete', { token, body: { confirm: true } });
    expect(deletion.reply).toMatchObject({ ok: true });
    const { id: reader } = leaver === 'buyer' ? ola : chi;
    // Looks in the text of the pushes and not in their titles. It is asked repeatedly, since the
    // reader may be told only after the deletion has been answered.
    const isTold = async (words: string) =>
      (await pushesTo({ id: reader })).some(({ body }) => body?.includes(words));
    await untilSo(() => isTold('“Unsigned” can’t be signed'));
    await untilSo(() => isTold('“Quoted” can’t be agreed on'));
    const other = leaver === 'buyer' ? quoted.provider : quoted.buyer;
    await expect(other(owner.quoteDetails)).rejects.toThrow('left Orvanta');

    const stays = leaver === 'buyer' ? provider : buyer;
    expect(await stays(owner.agreementDetails)).toMatchObject({
      subject: 'Contract',
      agreementId: shown.agreementId,
    });
    // The signature of the deleted account still counts, so the contract keeps both.
    expect(await stays(owner.completionStateOf)).toMatchObject({ partySignatures: 2 });
    const left = await stays(leaver === 'buyer' ? owner.enquiryInbox : customer.enquirySent);
    const message = leaver === 'buyer' ? 'The sender has deleted their account.' : 'How much?';
    // Only the enquiries that led to an agreement remain, signed or not, while "Only asked" and
    // "Quoted" are gone. The customer's words are replaced if the customer has left, and stay if
    // the owner has.
    expect(left).toEqual([
      expect.objectContaining({ subject: 'Contract', message }),
      expect.objectContaining({ subject: 'Unsigned', message }),
    ]);
    if (leaver === 'buyer') {
      const reply = provider(owner.enquiryReply, { message: 'Thank you.' });
      await expect(reply).rejects.toThrow('deleted their account');
    }
    // Asked from the witness's phone, which works in both rows because that account isn't deleted.
    // The business leaves the public list together with its owner, but not with a customer.
    const listed = await witness.kelboRequest(witness.publicBusinesses, {});
    expect(listed.businesses.some(({ id }) => id === business)).toBe(leaver === 'buyer');
  },
);
