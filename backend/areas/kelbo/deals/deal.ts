import type { CommercialTerms, DealSide } from '../../../../contract/kelbo/terms';
import { type Database, serviceRole, type Transaction } from '../../../hosted/database';
import { Refusal } from '../../area';
import { type Actor, capacityDenied, nameActor } from '../acting';
import { requireEnquiry } from '../network/enquiries';

export interface Quotation {
  version: number;
  status: 'issued' | 'accepted' | 'declined' | 'superseded';
  expiresAt: string;
  terms: CommercialTerms;
  decidedAt: string | null;
}

export interface Offer {
  version: number;
  side: DealSide;
  status: string;
  quoteVersion: number;
  terms: CommercialTerms;
  expiresAt: string;
  decidedAt: string | null;
}

interface AgreementSide {
  approvedAt: string | null;
  signedAt: string | null;
  signerName: string;
  witnessId: string | null;
  witnessName: string;
}

export interface Agreement {
  id: string;
  version: number;
  contentHash: string;
  offerVersion: number;
  /** "" if nobody has asked for a review. */
  reviewStatus: '' | 'pending' | 'held' | 'approved' | 'rejected';
  decisionReason: string;
  isFeeReady: boolean;
  witnessedAt: string | null;
  witnessName: string;
  finalizedAt: string | null;
  ledmorId: string;
  packageHash: string;
  sides: Record<DealSide, AgreementSide>;
}

/** All that has come of an enquiry. Lists begin with the newest version. */
export interface Deal {
  caseId: string;
  subject: string;
  buyer: string;
  provider: string;
  names: Record<DealSide, string>;
  /** Why a side can agree on nothing new, if that is so. */
  ends: Record<DealSide, 'suspended' | 'revoked' | 'deleted' | null>;
  /** In which the provider quotes prices; "" if it can't. */
  currency: string;
  /** Of the draft, also after it was issued. */
  revision: number;
  draft: CommercialTerms | null;
  quotations: Quotation[];
  offers: Offer[];
  agreement: Agreement | null;
  /** The sides whose turn it is. */
  turns: DealSide[];
}

/** A deal as one side sees it. */
export interface SeenDeal extends Deal {
  /** The signed-in person's id. */
  me: string;
  side: DealSide;
  /** The name of the other side. */
  partner: string;
  /** Why nothing new can be agreed with them. */
  closedBecause: string;
  /** Whether the person may quote, bargain and sign for this side. */
  mayAct: boolean;
}

export const isAhead = (moment: string): boolean => Date.parse(moment) > Date.now();

/** A line of a list. */
export const summaryOf = (
  { caseId, side, subject, partner, ...deal }: SeenDeal,
  status: string,
) => ({
  caseId,
  side,
  subject,
  partner,
  status,
  isOwnTurn: deal.mayAct && deal.turns.includes(side),
});

export const acceptedOfferOf = ({ offers }: Deal): Offer | undefined =>
  offers.find(({ status }) => status === 'accepted' || status === 'converted');

/** An open offer that can be answered. */
export function openOfferOf({ offers: [newest] }: Deal): Offer | undefined {
  return newest?.status === 'offered' || newest?.status === 'countered' ? newest : undefined;
}

/** The newest agreement, unless other terms were accepted since. */
export function draftOf(deal: Deal): Agreement | null {
  const { agreement } = deal;
  return agreement?.offerVersion === acceptedOfferOf(deal)?.version ? agreement : null;
}

/** Whether the accepted terms bind both sides. Once a review has declined them, they can bargain again. */
export const isSettled = (deal: Deal): boolean =>
  acceptedOfferOf(deal) !== undefined && draftOf(deal)?.reviewStatus !== 'rejected';

export const isSigned = ({ sides: { buyer, provider } }: Agreement): boolean =>
  Boolean(buyer.signedAt && provider.signedAt);

const closed = {
  suspended: (name: string) =>
    `${name} is suspended. Until that has ended, nothing new can be agreed with it.`,
  revoked: (name: string) =>
    `${name} is no longer registered with Orvanta, so nothing new can be agreed with it.`,
  deleted: () =>
    'The other side has deleted their account, so nothing new can be agreed with them.',
};

function asSeenBy(deal: Deal, { me, party, may }: Actor): SeenDeal {
  const side = deal.provider === party ? 'provider' : 'buyer';
  const other = side === 'buyer' ? 'provider' : 'buyer';
  const [partner, end] = [deal.names[other], deal.ends[other]];
  // What both have signed can still be witnessed and kept.
  const isOpen = !end || (deal.agreement !== null && isSigned(deal.agreement));
  const closedBecause = isOpen ? '' : closed[end](partner);
  return { ...deal, me, side, partner, closedBecause, mayAct: isOpen && may('offer.negotiate') };
}

async function requireSide(database: Database, actor: Actor, caseId: string, side: DealSide) {
  const { isReceived } = await requireEnquiry(database, actor, caseId);
  if (isReceived !== (side === 'provider')) {
    throw capacityDenied('In this capacity you are on the other side of the deal.');
  }
}

const query = 'select * from kelbo_deals where "caseId" = $1';

/**
 * Under their own name, people keep what they have signed for others, and can only read it: that version,
 * and nothing that came after it.
 */
async function listKept(database: Database, { me, party, ...actor }: Actor): Promise<SeenDeal[]> {
  if (party !== `personal:${me}`) return [];
  const kept = await database.query<Deal & { party: string; signed: Agreement }>(
    `select deal.*, party, signed from kelbo_kept_contracts kept
     join kelbo_deals deal using ("caseId") where person = $1 order by "createdAt" desc`,
    [me],
  );
  return kept.map(({ party: own, signed, ...deal }) => {
    const offers = deal.offers.filter(({ version }) => version === signed.offerVersion);
    const isQuoted = ({ version }: Quotation) => version === offers[0]?.quoteVersion;
    const quotations = deal.quotations.filter(isQuoted);
    const asSigned = { ...deal, offers, quotations, draft: null, agreement: signed };
    return asSeenBy(asSigned, { ...actor, me, party: own, may: () => false });
  });
}

export async function viewDeal(
  database: Database,
  actor: Actor,
  { caseId, side }: { caseId: string; side: DealSide },
): Promise<SeenDeal> {
  const kept = await listKept(database, actor);
  const signed = kept.find((deal) => deal.caseId === caseId && deal.side === side);
  if (signed) return signed;
  await requireSide(database, actor, caseId, side);
  const [deal] = await database.query<Deal>(query, [caseId]);
  if (!deal) throw capacityDenied('This case is not there any more.');
  return asSeenBy(deal, actor);
}

/** Steps of a deal wait for each other, so that each one decides on what the one before has left. */
export const lockDeal = async (transaction: Transaction, caseId: string): Promise<Deal> => {
  await transaction.query('select from kelbo_enquiries where id = $1 for update', [caseId]);
  const [deal] = (await transaction.query<Deal>(query, [caseId])).rows;
  if (!deal) throw capacityDenied('This case is not there any more.');
  return deal;
};

interface Step {
  caseId: string;
  side: DealSide;
  requestId?: string;
}

/** Takes a step, unless the phone only repeats its request. */
export async function changeDeal(
  database: Database,
  actor: Actor,
  { caseId, side, requestId }: Step,
  step: (deal: SeenDeal, transaction: Transaction) => Promise<unknown>,
): Promise<void> {
  await requireSide(database, actor, caseId, side);
  await database.as(serviceRole, async (transaction) => {
    const deal = await lockDeal(transaction, caseId);
    await nameActor(transaction, actor);
    if (requestId) {
      const { rowCount } = await transaction.query(
        `insert into kelbo_deal_requests (user_id, request_id) values ($1, $2)
         on conflict do nothing`,
        [actor.me, requestId],
      );
      if (rowCount === 0) return;
    }
    const seen = asSeenBy(deal, actor);
    if (seen.closedBecause) throw new Refusal(409, 'closed', seen.closedBecause);
    // From now on the sender can't change what was asked for.
    await transaction.query(
      `update kelbo_enquiries set status = 'acknowledged' where id = $1 and status = 'sent'`,
      [caseId],
    );
    await step(seen, transaction);
  });
}

/** The deals of the acting side from which something can still come, or has come. */
export async function listDeals(
  database: Database,
  actor: Actor,
  stage: 'quotations' | 'offers',
): Promise<SeenDeal[]> {
  const deals = await database.query<Deal>(
    `select * from kelbo_deals
     where "caseId" = any (array(
         select id from kelbo_enquiries
         where sender = $1 or to_business_id = as_uuid(split_part($1, ':', 2))
       ))
       and (buyer = $1 or provider = $1 and kelbo_is_in_queue($2, "departmentId"))
       and exists (select from kelbo_${stage} where enquiry_id = "caseId")
     order by "createdAt" desc`,
    [actor.party, actor.representativeId],
  );
  const kept = stage === 'offers' ? await listKept(database, actor) : [];
  return [...deals.map((deal) => asSeenBy(deal, actor)), ...kept];
}
