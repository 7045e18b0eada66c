import { createHash, randomUUID } from 'node:crypto';

import {
  type AgreementCase,
  type AgreementCompletionState,
  type AgreementPartyState,
  type AgreementReview,
  agreementDetails,
  agreementList,
  approveAgreement,
  completionStateOf,
  createAgreement,
  type DraftIdentity,
  finalizeAgreement,
  nominateWitness,
  partyStateOf,
  requestReview,
  reviewState,
  signAgreement,
} from '../../../../contract/kelbo/agreements';
import type { DealSide } from '../../../../contract/kelbo/terms';
import type { Database, Transaction } from '../../../hosted/database';
import { Refusal } from '../../area';
import { isUuid } from '../../fields';
import type { Actor, AnswerAction } from '../acting';
import {
  type Agreement,
  acceptedOfferOf,
  changeDeal,
  type Deal,
  listDeals,
  type SeenDeal,
  viewDeal,
} from './deal';

export const refuse = (message: string) => new Refusal(409, 'changed', message);

const hashOf = (...content: unknown[]): string =>
  createHash('sha256').update(JSON.stringify(content)).digest('hex');

function requireAcceptedOffer(deal: Deal) {
  const offer = acceptedOfferOf(deal);
  if (!offer) throw refuse('No offer has been accepted in this case.');
  const { version, quoteVersion, terms } = offer;
  return { ...offer, hash: hashOf(deal.caseId, version, quoteVersion, terms) };
}

const statusOf = ({ agreement }: Deal): string => {
  if (!agreement) return 'accepted';
  return agreement.finalizedAt ? 'executed' : 'draft';
};

/** A declined draft makes room for the next version. */
const canCreate = ({ mayAct, agreement }: SeenDeal) =>
  mayAct && (!agreement || (agreement.reviewStatus === 'rejected' && !agreement.finalizedAt));

function detailsOf(deal: SeenDeal): AgreementCase {
  const { caseId, side, subject, agreement } = deal;
  const offer = requireAcceptedOffer(deal);
  return {
    caseId,
    side,
    subject,
    status: statusOf(deal),
    agreementId: agreement?.id ?? '',
    agreementVersion: agreement?.version ?? 0,
    contentHash: agreement?.contentHash ?? '',
    offerVersion: offer.version,
    offerHash: offer.hash,
    quoteVersion: offer.quoteVersion,
    acceptedAt: offer.decidedAt ?? '',
    terms: offer.terms,
    canCreate: canCreate(deal),
  };
}

async function create(deal: SeenDeal, transaction: Transaction): Promise<void> {
  const { caseId, buyer, provider, agreement } = deal;
  const offer = requireAcceptedOffer(deal);
  const id = agreement?.id ?? randomUUID();
  const version = (agreement?.version ?? 0) + 1;
  await transaction.query(
    `insert into kelbo_agreements (id, version, enquiry_id, offer_version, content_hash)
     values ($1, $2, $3, $4, $5)`,
    [id, version, caseId, offer.version, hashOf(id, version, buyer, provider, offer.hash)],
  );
  await transaction.query(
    `insert into kelbo_agreement_sides (agreement_id, agreement_version, side)
     values ($1, $2, 'buyer'), ($1, $2, 'provider')`,
    [id, version],
  );
  await transaction.query(
    `update kelbo_offers set status = 'converted' where enquiry_id = $1 and version = $2`,
    [caseId, offer.version],
  );
}

function requireAgreement({ agreement }: Deal): Agreement {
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

function reviewOf(deal: Deal): AgreementReview {
  const { reviewStatus, version, decisionReason } = requireAgreement(deal);
  const review = { status: reviewStatus, agreementVersion: version, decisionReason };
  return { review: reviewStatus ? review : null };
}

function partyStateIn(deal: SeenDeal): AgreementPartyState {
  const agreement = requireAgreement(deal);
  const { buyer, provider } = agreement.sides;
  const { approvedAt, signedAt } = agreement.sides[deal.side];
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
  return buyer.witnessId === provider.witnessId ? buyer.witnessId : null;
}

export const isSigned = ({ sides: { buyer, provider } }: Agreement): boolean =>
  Boolean(buyer.signedAt && provider.signedAt);

function completionIn(deal: SeenDeal): AgreementCompletionState {
  const agreement = requireAgreement(deal);
  const { sides, witnessedAt, isFeeReady, finalizedAt } = agreement;
  const isOpen = deal.mayAct && isSigned(agreement) && !finalizedAt;
  return {
    ...identityOf(agreement),
    partySignatures: [sides.buyer, sides.provider].filter(({ signedAt }) => signedAt).length,
    ownNomination: sides[deal.side].witnessId !== null,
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

const ofSide = `where agreement_id = $1 and agreement_version = $2 and side = $3`;

async function finalize(deal: SeenDeal, transaction: Transaction): Promise<void> {
  const agreement = requireAgreement(deal);
  const { terms } = requireAcceptedOffer(deal);
  await transaction.query(
    `update kelbo_agreements set finalized_at = now(), ledmor_id = $3, package_hash = $4
     where id = $1 and version = $2`,
    [agreement.id, agreement.version, randomUUID(), hashOf(agreement, terms)],
  );
  // Each side finds it among its work: what it has bought, and what it has sold.
  await transaction.query(
    'insert into kelbo_work (buyer, provider, title, description) values ($1, $2, $3, $4)',
    [deal.buyer, deal.provider, deal.subject, terms.scope],
  );
}

export function answerAgreements(act: AnswerAction, database: Database): void {
  interface Case {
    caseId: string;
    side: DealSide;
  }
  const view =
    <Reply>(read: (deal: SeenDeal) => Reply) =>
    async (request: Case, actor: Actor) =>
      read(await viewDeal(database, actor, request));

  act(agreementList, async (_request, actor) =>
    (await listDeals(database, actor, 'offers')).filter(acceptedOfferOf).map((deal) => {
      const { caseId, side, subject } = deal;
      return { caseId, side, subject, status: statusOf(deal) };
    }),
  );
  act(agreementDetails, view(detailsOf));
  act(
    createAgreement,
    async (request, actor) => {
      await changeDeal(database, actor, request, async (deal, transaction) => {
        const { version, hash } = requireAcceptedOffer(deal);
        if (version !== request.offerVersion || hash !== request.offerHash) {
          throw refuse('The accepted offer has changed. Reload it to see the current one.');
        }
        // Perhaps the other side has just made it.
        if (canCreate(deal)) await create(deal, transaction);
      });
      return view(detailsOf)(request, actor);
    },
    'offer.negotiate',
  );

  act(reviewState, view(reviewOf));
  act(
    requestReview,
    async (request, actor) => {
      const reason = request.reason.trim();
      if (!reason || reason.length > 500) {
        throw new Refusal(
          422,
          'no_reason',
          'Say in up to 500 characters why you ask for a review.',
        );
      }
      await changeDeal(database, actor, request, async (deal, transaction) => {
        const { id, version, reviewStatus, finalizedAt } = requireShown(deal, request);
        if (finalizedAt) throw refuse('This agreement is final.');
        if (reviewStatus) throw refuse('There is a review of this version already.');
        await transaction.query(
          `update kelbo_agreements set review_status = 'pending', review_reason = $3
           where id = $1 and version = $2`,
          [id, version, reason],
        );
      });
      return view(reviewOf)(request, actor);
    },
    'offer.negotiate',
  );

  act(partyStateOf, view(partyStateIn));
  act(
    approveAgreement,
    async (request, actor) => {
      await changeDeal(database, actor, request, async (deal, transaction) => {
        const { id, version } = requireShown(deal, request);
        if (!partyStateIn(deal).canApprove) throw refuse('This draft can’t be approved now.');
        await transaction.query(`update kelbo_agreement_sides set approved_at = now() ${ofSide}`, [
          id,
          version,
          deal.side,
        ]);
      });
      return view(partyStateIn)(request, actor);
    },
    'offer.negotiate',
  );
  act(
    signAgreement,
    async (request, actor) => {
      await changeDeal(database, actor, request, async (deal, transaction) => {
        const { id, version } = requireShown(deal, request);
        if (!partyStateIn(deal).canSign) throw refuse('This draft can’t be signed now.');
        await transaction.query(
          `update kelbo_agreement_sides set signed_at = now(), signer_id = $4,
             signer_name = coalesce((select display_name from ov_users where id = $4), '')
           ${ofSide}`,
          [id, version, deal.side, actor.me],
        );
      });
      return view(partyStateIn)(request, actor);
    },
    'offer.negotiate',
  );

  act(completionStateOf, view(completionIn));
  act(
    nominateWitness,
    async (request, actor) => {
      const { witnessUserId } = request;
      await changeDeal(database, actor, request, async (deal, transaction) => {
        const { id, version } = requireShown(deal, request);
        if (!completionIn(deal).canNominate) throw refuse('A witness can’t be named now.');
        if (!isUuid(witnessUserId) || !(await isIndependent(transaction, deal, witnessUserId))) {
          throw refuse('The witness has to be somebody who stands on neither side.');
        }
        await transaction.query(`update kelbo_agreement_sides set witness_id = $4 ${ofSide}`, [
          id,
          version,
          deal.side,
          witnessUserId,
        ]);
      });
      return view(completionIn)(request, actor);
    },
    'offer.negotiate',
  );
  act(
    finalizeAgreement,
    async (request, actor) => {
      await changeDeal(database, actor, request, async (deal, transaction) => {
        requireShown(deal, request);
        if (!completionIn(deal).canFinalize) throw refuse('This agreement can’t be finalized now.');
        await finalize(deal, transaction);
      });
      return view(completionIn)(request, actor);
    },
    'offer.negotiate',
  );
}
