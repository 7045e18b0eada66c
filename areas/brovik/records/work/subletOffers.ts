import type { Fields } from '@/base/fields';
import { requireCanonicalUuid } from '../mapping/canonicalUuid';
import { given, mapFields, type RecordOf, sameNames } from '../mapping/choices';
import { listRows } from '../mapping/rows';

/** Work that one business offers to another, and the rounds of their bargaining. */
export const subletOffersTable = 'brovik_sublet_offers';
export const subletRoundsTable = 'brovik_sublet_negotiation_rounds';

export type BrovikSubletOfferStatus =
  'offered' | 'negotiating' | 'accepted' | 'declined' | 'cancelled';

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

export type BrovikSubletNegotiationRound = RecordOf<typeof round>;

/** What an offer says, and the sublet that comes of it. */
export const subletTerms = {
  parentOrderId: '',
  parentOrderSerial: '',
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

export const subletOfferOf = (row: Fields, rounds: Fields[] = []): BrovikSubletOffer => ({
  ...mapFields(offer, row),
  rounds: rounds.map((each) => mapFields(round, each)),
});

/** With all their rounds. */
export async function listSubletOffersForBusiness(
  businessUid: string,
  limit = 200,
): Promise<BrovikSubletOffer[]> {
  const offers = await listRows(subletOffersTable, {
    either: {
      columns: ['origin_business_uid', 'receiving_business_uid'],
      is: requireCanonicalUuid(businessUid, 'businessUid'),
    },
    newest: 'updated_at',
    limit: Math.min(limit, 500),
  });
  if (!offers.length) return [];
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
