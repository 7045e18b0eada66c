/*
 * Answers the requests about agreements, from the draft through approval, signatures and witness
 * to the final contract. Reading requests load the deal and pass it to a function of
 * agreementState. Changing ones run their checks and writes inside changeDeal, on the locked deal,
 * and then load it again for the reply. The steps build on each other: create makes the rows for
 * both sides, which approving, signing and nominating only update. A step that has been done
 * already mostly returns quietly, so that a repeated press gets the current state instead of an
 * error.
 */
import { randomUUID } from 'node:crypto';

import {
  agreementDetails,
  agreementList,
  approveAgreement,
  completionStateOf,
  createAgreement,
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
  canCreate,
  completionIn,
  detailsOf,
  hashOf,
  isIndependent,
  partyStateIn,
  refuse,
  requireAcceptedOffer,
  requireAgreement,
  requireShown,
  reviewOf,
  statusOf,
} from './agreementState';
import { acceptedOfferOf, changeDeal, listDeals, type SeenDeal, summaryOf, viewDeal } from './deal';

async function create(deal: SeenDeal, transaction: Transaction): Promise<void> {
  const { caseId, buyer, provider, agreement } = deal;
  const offer = requireAcceptedOffer(deal);
  // Later versions keep the id of the first: after a declined version 1, the next draft has the
  // same id and version 2. The count goes on from the last agreement even if that one belonged to
  // an earlier offer.
  const id = agreement?.id ?? randomUUID();
  const version = (agreement?.version ?? 0) + 1;
  await transaction.query(
    `insert into kelbo_agreements (id, version, enquiry_id, offer_version, content_hash)
     values ($1, $2, $3, $4, $5)`,
    [id, version, caseId, offer.version, hashOf(id, version, buyer, provider, offer.hash)],
  );
  // Both rows have to exist from the start, because the later steps update them and never insert
  // one.
  await transaction.query(
    `insert into kelbo_agreement_sides (agreement_id, agreement_version, side)
     values ($1, $2, 'buyer'), ($1, $2, 'provider')`,
    [id, version],
  );
  // acceptedOfferOf takes 'converted' for accepted as well, so the offer is still found after
  // this. For a second draft from the same offer the update changes nothing.
  await transaction.query(
    `update kelbo_offers set status = 'converted' where enquiry_id = $1 and version = $2`,
    [caseId, offer.version],
  );
}

/**
 * Expects the agreement id, its version and the side as the first three parameters, so further
 * values of a query start at $4.
 */
const ofSide = `where agreement_id = $1 and agreement_version = $2 and side = $3`;

/**
 * Relies on the caller to have checked canFinalize. The package hash is taken from the agreement
 * as it was loaded, before this update sets the final date.
 */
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
    `insert into kelbo_work (buyer, provider, title, description, amount_minor, currency)
     values ($1, $2, $3, $4, $5, $6)`,
    [deal.buyer, deal.provider, deal.subject, terms.scope, terms.amountMinor, terms.currency],
  );
}

export function answerAgreements(act: AnswerAction, database: Database): void {
  interface Case {
    caseId: string;
    side: DealSide;
  }
  // Makes a request handler from a function that reads a deal. The changing handlers call it after
  // their step, so that the reply shows what was stored.
  const view =
    <Reply>(read: (deal: SeenDeal) => Reply) =>
    async (request: Case, actor: Actor) =>
      read(await viewDeal(database, actor, request));

  act(agreementList, async (_request, actor) =>
    (await listDeals(database, actor, 'offers'))
      .filter(acceptedOfferOf)
      .map((deal) => summaryOf(deal, statusOf(deal))),
  );
  act(agreementDetails, view(detailsOf));
  act(
    createAgreement,
    async (request, actor) => {
      await changeDeal(database, actor, request, async (deal, transaction) => {
        // Compared after the lock is taken, so the draft is made from the very offer that the
        // person saw, and not from one accepted in the meantime.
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
      // The trimmed text is what is measured, stored and compared, so outer spaces neither use up
      // the 500 characters nor make a repeated request look like a new one.
      const reason = request.reason.trim();
      if (!reason || reason.length > 500) {
        throw new Refusal(
          422,
          'no_reason',
          'Say in up to 500 characters why you ask for a review.',
        );
      }
      await changeDeal(database, actor, request, async (deal, transaction) => {
        const { id, version, finalizedAt } = requireShown(deal, request);
        if (finalizedAt) throw refuse('This agreement is final.');
        // Perhaps it is this one, whose answer was lost.
        const { rowCount } = await transaction.query(
          `update kelbo_agreements set review_status = 'pending', review_reason = $3
           where id = $1 and version = $2 and (review_status is null
               or review_status = 'pending' and review_reason = $3)`,
          [id, version, reason],
        );
        // No row was updated if a review is pending for another reason or has been decided
        // already. The same reason sent again while it is pending matches its own row and passes.
        if (!rowCount) throw refuse('There is a review of this version already.');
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
        // The shown version is checked before the early return, so even a repeated approval is
        // refused if the draft has been replaced.
        const { id, version, sides } = requireShown(deal, request);
        // The answer to the first press was lost, or a colleague was faster.
        if (sides[deal.side].approvedAt) return;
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
        const { id, version, sides } = requireShown(deal, request);
        if (sides[deal.side].signedAt) return;
        // This is the flag that the client was given, worked out again on the locked deal: a
        // review may have been opened since.
        if (!partyStateIn(deal).canSign) throw refuse('This draft can’t be signed now.');
        // Who buys from the business for which they act can't make the contract with themselves.
        const { rowCount } = await transaction.query(
          `update kelbo_agreement_sides set signed_at = now(), signer_id = $4,
             signer_name = coalesce((select display_name from ov_users where id = $4), '')
           ${ofSide} and not exists (
             select from kelbo_agreement_sides other
             where (other.agreement_id, other.agreement_version) = ($1, $2) and other.signer_id = $4
           )`,
          [id, version, deal.side, actor.me],
        );
        // The row of this side exists since the draft was created, so the update can only have
        // missed because this person's id stands on the other side's row.
        if (!rowCount)
          throw refuse('You have signed for the other side. Somebody else has to sign.');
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
        // A side may name somebody else as often as it likes until the agreement is witnessed; the
        // new choice overwrites the old one.
        if (!completionIn(deal).canNominate) throw refuse('A witness can’t be named now.');
        // The form of the id is checked first, so the query only runs with a proper UUID.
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
      // The second of two presses waits for the lock, finds the final date and returns, so the
      // work is not entered twice.
      await changeDeal(database, actor, request, async (deal, transaction) => {
        // Both sides may press at the same moment.
        if (requireShown(deal, request).finalizedAt) return;
        if (!completionIn(deal).canFinalize) throw refuse('This agreement can’t be finalized now.');
        await finalize(deal, transaction);
      });
      return view(completionIn)(request, actor);
    },
    'offer.negotiate',
  );
}
