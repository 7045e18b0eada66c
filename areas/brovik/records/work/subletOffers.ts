/*
 * Lets one business offer work to another, and lists, counters, accepts or declines such offers.
 * The offer row holds the current state, while each proposal is a round in a second table, and
 * reading joins the two by the offer's id. Creating and countering check the typed amount and date
 * before anything is written. `currentRound` ties the steps together: a counter is numbered one
 * above it, and an answer sends it along to show which proposal was meant.
 */
import { PlainFailure } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { withSecondTry } from '@/server/secondTry';
import { requireCanonicalUuid } from '../mapping/canonicalUuid';
import { given, mapFields, type RecordOf, sameNames } from '../mapping/choices';
import { addRowOnce, changeRow, listRows } from '../mapping/rows';
import { amountIn } from '../money/formatAmount';

/** Work that one business offers to another, and the rounds of their bargaining. */
const subletOffersTable = 'brovik_sublet_offers';
const subletRoundsTable = 'brovik_sublet_negotiation_rounds';

type BrovikSubletOfferStatus = 'offered' | 'negotiating' | 'accepted' | 'declined' | 'cancelled';

const round = sameNames({
  id: '',
  offerId: '',
  roundNumber: 0,
  proposedByUid: '',
  amount: 0,
  completionDate: '',
  notes: '',
  createdAt: null,
});

type BrovikSubletNegotiationRound = RecordOf<typeof round>;

/** What an offer says, and the sublet that comes of it. */
export const subletTerms = {
  parentOrderId: '',
  parentOrderSerial: '',
  garmentType: '',
  b2bRelationshipId: '',
  originBusinessUid: '',
  originShopId: '',
  receivingBusinessUid: '',
  receivingShopId: '',
  scopeMode: '',
  scopeItems: [] as string[],
  customScope: '',
  materialResponsibility: 'originating',
  measurementsSnapshot: [] as Fields[],
  styleReferencesSnapshot: [] as Fields[],
  handoverMethod: '',
  returnMethod: '',
  notes: '',
};

/**
 * `agreedAmount` stands apart to keep null as null. `Number(null)` is 0, which would look like an
 * agreed price of nothing.
 */
const offer = {
  ...sameNames({
    id: '',
    ...subletTerms,
    status: 'offered' as BrovikSubletOfferStatus,
    currentRound: 1,
    currentAmount: 0,
    completionDate: '',
    currentProposedByUid: '',
    acceptedByUid: '',
    acceptedAt: null,
    declinedByUid: '',
    declinedAt: null,
    createdAt: null,
    updatedAt: null,
  }),
  agreedAmount: given('agreed_amount').change((amount) =>
    amount === null ? null : Number(amount),
  ),
};

export type BrovikSubletOffer = RecordOf<typeof offer> & {
  rounds: BrovikSubletNegotiationRound[];
};

const subletOfferOf = (row: Fields, rounds: Fields[]): BrovikSubletOffer => ({
  ...mapFields(offer, row),
  rounds: rounds.map((each) => mapFields(round, each)),
});

/** With all their rounds. */
export async function listSubletOffersForBusiness(
  businessUid: string,
  limit = 200,
): Promise<BrovikSubletOffer[]> {
  // Finds the offers that the business has made as well as those it has received. A limit of 800
  // is lowered to 500, and 200 stays as it is.
  const offers = await listRows(subletOffersTable, {
    either: {
      columns: ['origin_business_uid', 'receiving_business_uid'],
      is: requireCanonicalUuid(businessUid, 'businessUid'),
    },
    newest: 'updated_at',
    limit: Math.min(limit, 500),
  });
  // Without offers there are no ids to look for, so the second query is spared.
  if (!offers.length) return [];
  // One query fetches the rounds of all the offers found. Filtering them for each offer below
  // keeps the sorting, so `rounds` runs from the first proposal to the latest, and is empty for an
  // offer that has none.
  const rounds = await listRows(subletRoundsTable, {
    where: { offer_id: offers.map(({ id }) => id) },
    sorted: ['round_number'],
  });
  return offers.map((row) =>
    subletOfferOf(
      row,
      rounds.filter(({ offer_id }) => offer_id === row.id),
    ),
  );
}

/**
 * Matches any part of a key in upper or lower case, so `clientName` and `totalAmount` both go. A
 * key such as `elevation` would go too, because it contains "vat"; bear this in mind when naming
 * fields of a snapshot.
 */
const privateNames =
  /client|customer|phone|email|address|wallet|payment|receivable|invoice|deposit|balance|amount|charge|vat|fgc|vantic|financial|transaction/i;

/** Without whatever tells of the client or the money, at every depth. */
export function stripSubletPrivateKeys(value: unknown): unknown {
  // Arrays come first because they are objects as well and would otherwise turn into plain objects
  // with the keys 0, 1 and so on. The next line lets null through, on which `Object.entries` would
  // throw.
  if (Array.isArray(value)) return value.map(stripSubletPrivateKeys);
  if (typeof value !== 'object' || value === null) return value;
  // The key alone decides. A match drops everything beneath it, so `{ label: 'Chest', client: {
  // age: 40 } }` becomes `{ label: 'Chest' }`. The input itself stays unchanged.
  return Object.fromEntries(
    Object.entries(value)
      .filter(([name]) => !privateNames.test(name))
      .map(([name, inner]) => [name, stripSubletPrivateKeys(inner)]),
  );
}

function checkedAmount(typed: string): number {
  const amount = amountIn(typed);
  if (amount) return amount;
  throw new PlainFailure('Sublet amount must be greater than zero.');
}

/**
 * Returns the trimmed text, so ' 2027-03-05 ' is stored as '2027-03-05'. The form DD/MM/YYYY,
 * which orders accept, is refused here.
 */
function checkedDate(typed: string): string {
  const date = typed.trim();
  if (/^\d{4}-\d{2}-\d{2}$/.test(date)) return date;
  throw new PlainFailure('Completion date must use YYYY-MM-DD.');
}

/**
 * Tied to the keys of `subletTerms`, so a term added there is also asked for here.
 */
export type SubletTerms = Pick<BrovikSubletOffer, keyof typeof subletTerms>;

/** The server adds what the garment is. */
type OfferedTerms = Omit<SubletTerms, 'garmentType'>;

interface Proposal {
  /** As typed. */
  amount: string;
  completionDate: string;
}

/**
 * Gives, for example, SLTO-1804204800000-1a2b3c4d. Since the time is part of it, keep the id and
 * pass the same one when an offer is sent again; a new one would stand for another offer.
 */
export const newOfferId = (originBusinessUid: string): string =>
  `SLTO-${Date.now()}-${originBusinessUid.slice(0, 8)}`;

/** The server adds the first round, and cancels the offers that this one replaces. */
export async function createSubletOffer(
  id: string,
  offer: OfferedTerms & Proposal,
  replaces: readonly string[] = [],
): Promise<BrovikSubletOffer> {
  // The checked ids are used from here on, both for the comparison and for the row.
  const origin = requireCanonicalUuid(offer.originBusinessUid, 'originBusinessUid');
  const receiver = requireCanonicalUuid(offer.receivingBusinessUid, 'receivingBusinessUid');
  if (origin === receiver) throw new PlainFailure('A T/B business cannot Sublet to itself.');
  const amount = checkedAmount(offer.amount);
  const completionDate = checkedDate(offer.completionDate);
  // The keys are columns because this object is spread into the row below, so an entry added here
  // becomes both compulsory and stored. Trimming comes before the check, which makes a value of
  // spaces count as missing. Shop ids are stored in capitals: ' ab-12 ' becomes 'AB-12'.
  const required = {
    parent_order_id: offer.parentOrderId.trim(),
    b2b_relationship_id: offer.b2bRelationshipId.trim(),
    origin_shop_id: offer.originShopId.trim().toUpperCase(),
    receiving_shop_id: offer.receivingShopId.trim().toUpperCase(),
    handover_method: offer.handoverMethod.trim(),
    return_method: offer.returnMethod.trim(),
  };
  if (Object.values(required).includes('')) {
    throw new PlainFailure(
      'Sublet offer is missing required Order, B2B, Shop ID, handover or return details.',
    );
  }
  // Both snapshots lose their private keys here, so callers can pass them as they have them.
  // Optional texts that are blank are stored as null.
  const row = await addRowOnce(subletOffersTable, {
    id,
    ...required,
    parent_order_serial: offer.parentOrderSerial.trim() || null,
    origin_business_uid: origin,
    receiving_business_uid: receiver,
    scope_mode: offer.scopeMode,
    scope_items: offer.scopeItems,
    custom_scope: offer.customScope.trim() || null,
    material_responsibility: offer.materialResponsibility,
    measurements_snapshot: stripSubletPrivateKeys(offer.measurementsSnapshot),
    style_references_snapshot: stripSubletPrivateKeys(offer.styleReferencesSnapshot),
    notes: offer.notes.trim() || null,
    current_amount: amount,
    completion_date: completionDate,
    replaces,
  });
  // As it was sent: the other business may have countered already.
  const first = { proposed_by_uid: origin, amount, completion_date: completionDate };
  // The first round is put together here and not read back, so it has no id or creation time. The
  // next listing brings the stored one.
  return subletOfferOf(row, [{ ...first, offer_id: id, round_number: 1, notes: row.notes }]);
}

/** Answers the round that the person sees. The server refuses it if there is a later one. */
export async function counterSubletOffer(
  { id, currentRound }: BrovikSubletOffer,
  actorUid: string,
  { amount, completionDate, notes }: Proposal & { notes: string },
): Promise<void> {
  // Whoever sees round 2 writes round 3. The number comes from the offer on the screen and not
  // from a fresh read, which is how a later round comes to light.
  const round = {
    offer_id: id,
    round_number: currentRound + 1,
    proposed_by_uid: actorUid,
    amount: checkedAmount(amount),
    completion_date: checkedDate(completionDate),
    notes: notes.trim() || null,
  };
  // The round is built and checked once, outside the callback, so the second try sends the same
  // offer id and number and cannot turn into a further round. Nothing is returned, so the caller
  // has to list the offers again to see the new state.
  await withSecondTry(() => addRowOnce(subletRoundsTable, round, ['offer_id', 'round_number']));
}

/**
 * Sends the round and the amount that the person saw together with the status: accepting round 3
 * at 45000 sends 'accepted', 3 and 45000.
 */
async function answer(offer: BrovikSubletOffer, status: BrovikSubletOfferStatus): Promise<void> {
  const { id, currentRound: current_round, currentAmount: agreed_amount } = offer;
  const row = await changeRow(subletOffersTable, { id }, { status, current_round, agreed_amount });
  // Without this, an answer to an offer that was not found would look as if it had succeeded.
  if (!row) throw new PlainFailure('Sublet offer not found.');
}

/** The server makes the sublet with the acceptance. */
export const acceptSubletOffer = (offer: BrovikSubletOffer) => answer(offer, 'accepted');
export const declineSubletOffer = (offer: BrovikSubletOffer) => answer(offer, 'declined');
