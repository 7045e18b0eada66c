/*
 * Works out from a loaded deal how far its agreement has come and what the viewing side may do
 * next. The functions only read the deal they are given, apart from isIndependent, which asks the
 * database. Those that need an accepted offer or a draft get it through a require function, which
 * throws a 409 refusal if there is none. The flags computed here are sent to the client and also
 * checked again before a step is taken, so a change to one affects both.
 */
import { createHash } from 'node:crypto';

import type {
  AgreementCase,
  AgreementCompletionState,
  AgreementPartyState,
  AgreementReview,
  DraftIdentity,
} from '../../../../contract/kelbo/agreements';
import type { Transaction } from '../../../hosted/database';
import { Refusal } from '../../area';
import {
  type Agreement,
  acceptedOfferOf,
  type Deal,
  draftOf,
  isSigned,
  openOfferOf,
  type SeenDeal,
} from './deal';

export const refuse = (message: string) => new Refusal(409, 'changed', message);

/**
 * The arguments are hashed as one JSON array, so ("a", "b") and ("ab") differ. The order of
 * arguments and of object keys counts too: the same content has to be put together in the same way
 * to give the same hash.
 */
export const hashOf = (...content: unknown[]): string =>
  createHash('sha256').update(JSON.stringify(content)).digest('hex');

/**
 * The hash leaves out the status and the dates of the offer. It therefore stays the same when
 * creating an agreement turns the offer from 'accepted' into 'converted'.
 */
export function requireAcceptedOffer(deal: Deal) {
  const offer = acceptedOfferOf(deal);
  if (!offer) throw refuse('No offer has been accepted in this case.');
  const { version, quoteVersion, terms } = offer;
  return { ...offer, hash: hashOf(deal.caseId, version, quoteVersion, terms) };
}

export const statusOf = (deal: Deal): string => {
  const draft = draftOf(deal);
  if (!draft) return 'accepted';
  return draft.finalizedAt ? 'executed' : 'draft';
};

/** A declined draft makes room for the next version, unless the two sides bargain again. */
export function canCreate(deal: SeenDeal): boolean {
  const draft = draftOf(deal);
  // A draft made for an earlier accepted offer doesn't stand in the way, because draftOf gives
  // null once the accepted version is another one.
  const isFree = !draft || (draft.reviewStatus === 'rejected' && !draft.finalizedAt);
  return deal.mayAct && isFree && !openOfferOf(deal);
}

/**
 * Before there is a draft, the agreement fields are "" and the version is 0. The progress value
 * hashes the whole draft together with the reason for closing, so a signature, a nomination or a
 * review decision changes it.
 */
export function detailsOf(deal: SeenDeal): AgreementCase {
  const { caseId, side, subject, partner, closedBecause } = deal;
  const draft = draftOf(deal);
  const offer = requireAcceptedOffer(deal);
  return {
    caseId,
    side,
    subject,
    partner,
    closedBecause,
    status: statusOf(deal),
    agreementId: draft?.id ?? '',
    agreementVersion: draft?.version ?? 0,
    contentHash: draft?.contentHash ?? '',
    offerVersion: offer.version,
    offerHash: offer.hash,
    quoteVersion: offer.quoteVersion,
    acceptedAt: offer.decidedAt ?? '',
    terms: offer.terms,
    canCreate: canCreate(deal),
    progress: hashOf(draft, closedBecause),
  };
}

export function requireAgreement(deal: Deal): Agreement {
  const agreement = draftOf(deal);
  if (!agreement) throw refuse('There is no agreement draft yet.');
  return agreement;
}

export const identityOf = ({ id, version, contentHash }: Agreement): DraftIdentity => ({
  agreementId: id,
  agreementVersion: version,
  contentHash,
});

/** Nobody signs another text than the one that they have seen. */
export function requireShown(deal: Deal, shown: DraftIdentity): Agreement {
  const agreement = requireAgreement(deal);
  const { agreementId, agreementVersion, contentHash } = identityOf(agreement);
  const isCurrent =
    shown.agreementId === agreementId &&
    shown.agreementVersion === agreementVersion &&
    shown.contentHash === contentHash;
  if (!isCurrent) throw refuse('The agreement changed. Reload it to see the current version.');
  return agreement;
}

/** While a review is open, and after a declined one, nobody signs. */
export const isPaused = ({ reviewStatus }: Agreement): boolean =>
  reviewStatus !== '' && reviewStatus !== 'approved';

/**
 * An empty status means that nobody has asked for a review, and is answered with null instead of
 * an empty review.
 */
export function reviewOf(deal: Deal): AgreementReview {
  const { reviewStatus, version, decisionReason } = requireAgreement(deal);
  const review = { status: reviewStatus, agreementVersion: version, decisionReason };
  return { review: reviewStatus ? review : null };
}

export function partyStateIn(deal: SeenDeal): AgreementPartyState {
  const agreement = requireAgreement(deal);
  const { buyer, provider } = agreement.sides;
  const { approvedAt, signedAt } = agreement.sides[deal.side];
  // The dates are given for both sides, but the two flags only for the viewing one, which has to
  // approve before it can sign. A pending review still lets it approve but not sign; a rejected
  // one stops both.
  const isOpen = deal.mayAct && !agreement.finalizedAt;
  return {
    ...identityOf(agreement),
    buyerApprovedAt: buyer.approvedAt ?? '',
    buyerSignedAt: buyer.signedAt ?? '',
    providerApprovedAt: provider.approvedAt ?? '',
    providerSignedAt: provider.signedAt ?? '',
    ccStatus: agreement.reviewStatus,
    canApprove: isOpen && !approvedAt && agreement.reviewStatus !== 'rejected',
    canSign: isOpen && Boolean(approvedAt) && !signedAt && !isPaused(agreement),
  };
}

/** The person whom both sides want as witness. */
export function matchedWitnessOf({ sides: { buyer, provider } }: Agreement): string | null {
  // If neither side has named anybody, both ids are null and so is the result. Buyer A with
  // provider B gives null as well; only A with A gives A.
  return buyer.witnessId === provider.witnessId ? buyer.witnessId : null;
}

export function completionIn(deal: SeenDeal): AgreementCompletionState {
  const agreement = requireAgreement(deal);
  const { sides, witnessedAt, isFeeReady, finalizedAt } = agreement;
  // Nothing here opens until both sides have signed. From then on witnesses can be named until one
  // has witnessed, and finalizing also needs a ready fee and no open or declined review.
  const isOpen = deal.mayAct && isSigned(agreement) && !finalizedAt;
  return {
    ...identityOf(agreement),
    partySignatures: [sides.buyer, sides.provider].filter(({ signedAt }) => signedAt).length,
    ownNomination: sides[deal.side].witnessId !== null,
    buyerWitness: sides.buyer.witnessName,
    providerWitness: sides.provider.witnessName,
    matchedWitness: !witnessedAt && matchedWitnessOf(agreement) !== null,
    witnessReady: witnessedAt !== null,
    witnessedAt: witnessedAt ?? '',
    feeReady: isFeeReady,
    ccStatus: agreement.reviewStatus,
    finalizedAt: finalizedAt ?? '',
    ledmorId: agreement.ledmorId,
    packageHash: agreement.packageHash,
    canNominate: isOpen && !witnessedAt,
    canFinalize: isOpen && witnessedAt !== null && isFeeReady && !isPaused(agreement),
  };
}

/** Whether the person stands on neither side, and has signed for none. */
export async function isIndependent(
  transaction: Transaction,
  { buyer, provider, agreement }: Deal,
  userId: string,
): Promise<boolean> {
  // The select has no columns because only the number of rows matters. An id that belongs to
  // nobody gives 0 and so counts as not independent. Signatures are looked up by agreement id
  // without the version, so having signed an earlier version rules a person out too.
  const { rowCount } = await transaction.query(
    `select from ov_users person where id = $1
       and not kelbo_belongs_to(id, $2) and not kelbo_belongs_to(id, $3)
       and not exists (
         select from kelbo_agreement_sides where agreement_id = $4 and signer_id = person.id
       )`,
    [userId, buyer, provider, agreement?.id],
  );
  return rowCount === 1;
}
