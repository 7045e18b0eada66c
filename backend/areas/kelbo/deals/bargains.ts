/*
 * Lets the two sides of a deal bargain over its terms, starting from a quotation. Each offer is a
 * new numbered version, and only the newest can be open: the other side may accept, reject or
 * counter it, its own side may withdraw it. Every change goes through move, which refuses it if
 * the client has not seen the newest version. detailsOf works out what is allowed, both for the
 * client's view and for the checks inside a step.
 */
import {
  type BargainDetails,
  bargainAccept,
  bargainCounter,
  bargainDetails,
  bargainList,
  bargainReject,
  bargainStart,
  bargainWithdraw,
} from '../../../../contract/kelbo/bargains';
import type { CommercialTerms, DealSide } from '../../../../contract/kelbo/terms';
import type { Database, Transaction } from '../../../hosted/database';
import { Refusal } from '../../area';
import type { Actor, AnswerAction } from '../acting';
import {
  acceptedOfferOf,
  changeDeal,
  type Deal,
  isAhead,
  isSettled,
  listDeals,
  openOfferOf,
  type SeenDeal,
  summaryOf,
  viewDeal,
} from './deal';
import { completeTerms } from './terms';

/** The quotation from which a first offer can start. */
function quoteOf({ quotations: [newest] }: Deal) {
  // Only the newest quotation counts. If it is accepted its date no longer matters, if it is
  // merely issued it must not have expired, and a declined version 3 gives null whatever version 2
  // was.
  const isGood =
    newest?.status === 'accepted' || (newest?.status === 'issued' && isAhead(newest.expiresAt));
  return newest && isGood ? { version: newest.version, terms: newest.terms } : null;
}

function detailsOf(deal: SeenDeal): BargainDetails {
  const { caseId, side, subject, partner, closedBecause, offers, mayAct } = deal;
  const quote = quoteOf(deal);
  const open = openOfferOf(deal);
  // Accepted terms whose agreement was declined in review are not settled. They are left out here,
  // which lets a new offer start although an accepted one is still stored.
  const accepted = isSettled(deal) ? acceptedOfferOf(deal) : undefined;
  // The side that made the open offer can't answer it, only withdraw it.
  const canAnswer = mayAct && open !== undefined && open.side !== side;
  return {
    caseId,
    side,
    subject,
    partner,
    closedBecause,
    quote,
    versions: offers,
    acceptedOffer: accepted && { version: accepted.version },
    canStart: mayAct && quote !== null && !open && !accepted,
    canCounter: canAnswer,
    canRespond: canAnswer,
    canWithdraw: mayAct && open?.side === side,
  };
}

const refuse = (message: string) => new Refusal(409, 'changed', message);

interface NewOffer {
  status: 'offered' | 'countered';
  quoteVersion: number;
  terms: CommercialTerms;
  expiresAt: string;
}

async function storeOffer(
  transaction: Transaction,
  deal: SeenDeal,
  { status, quoteVersion, terms, expiresAt }: NewOffer,
): Promise<void> {
  // Offers are listed from the newest, so the first entry has the highest version: none gives 1,
  // and a newest version 2 gives 3. The lock on the deal keeps two steps from counting to the same
  // number.
  const version = (deal.offers[0]?.version ?? 0) + 1;
  await transaction.query(
    `insert into kelbo_offers
       (enquiry_id, version, side, status, quote_version, terms, expires_at)
     values ($1, $2, $3, $4, $5, $6, $7)`,
    [deal.caseId, version, deal.side, status, quoteVersion, terms, expiresAt],
  );
}

/**
 * Closes the newest offer whatever its status is, so callers have to make sure first that it is
 * open.
 */
const closeOffer = (transaction: Transaction, { caseId, offers }: SeenDeal, status: string) =>
  transaction.query(
    `update kelbo_offers set status = $3, decided_at = now() where enquiry_id = $1 and version = $2`,
    [caseId, offers[0]?.version, status],
  );

interface Move {
  caseId: string;
  side: DealSide;
  requestId: string;
  /**
   * The newest version that the client knows, or 0 if there was no offer yet.
   */
  expectedVersion: number;
}

export function answerBargains(act: AnswerAction, database: Database): void {
  const move = (
    actor: Actor,
    request: Move,
    step: (deal: SeenDeal, transaction: Transaction) => Promise<unknown>,
  ) =>
    changeDeal(database, actor, request, async (deal, transaction) => {
      // If a client answers version 2 while the other side has already countered with version 3,
      // it is refused here and so can't accept terms that it hasn't seen.
      if ((deal.offers[0]?.version ?? 0) !== request.expectedVersion) {
        throw refuse('There is a newer offer now.');
      }
      await step(deal, transaction);
    });
  // Builds the handlers that end an offer without a new one. They differ only in the status they
  // store and in the flag that must allow it.
  const close =
    (status: string, isAllowed: (details: BargainDetails) => boolean) =>
    (request: Move, actor: Actor) =>
      move(actor, request, async (deal, transaction) => {
        if (!isAllowed(detailsOf(deal))) throw refuse('This offer is not open to you any more.');
        await closeOffer(transaction, deal, status);
      });

  act(bargainList, async (_request, actor) =>
    (await listDeals(database, actor, 'quotations')).flatMap((deal) => {
      // A deal without offers is listed only while its quotation can start one. Otherwise the
      // status is "" and the deal is dropped.
      const status = deal.offers[0]?.status ?? (quoteOf(deal) ? 'quotation' : '');
      return status ? [summaryOf(deal, status)] : [];
    }),
  );
  act(bargainDetails, async (request, actor) =>
    detailsOf(await viewDeal(database, actor, request)),
  );
  act(
    bargainStart,
    ({ quoteVersion, expiresAt, ...request }, actor) =>
      move(actor, request, async (deal, transaction) => {
        const quote = quoteOf(deal);
        // The version is compared too, because a newer quotation may have replaced the one on the
        // client's screen. The terms come from the stored quotation, and the client sets only the
        // time limit.
        if (!detailsOf(deal).canStart || quote?.version !== quoteVersion) {
          throw refuse('No offer can start from this quotation any more.');
        }
        // An unreadable date gives NaN, which is not ahead of anything, so it is refused here
        // before toISOString could throw on it.
        if (!isAhead(expiresAt)) throw refuse('The offer has to be valid until a later time.');
        const { terms } = quote;
        await storeOffer(transaction, deal, {
          status: 'offered',
          quoteVersion,
          terms,
          expiresAt: new Date(expiresAt).toISOString(),
        });
      }),
    'offer.negotiate',
  );
  act(
    bargainCounter,
    ({ terms: offered, ...request }, actor) =>
      move(actor, request, async (deal, transaction) => {
        const open = openOfferOf(deal);
        if (!open || !detailsOf(deal).canCounter) {
          throw refuse('This offer is not open to you any more.');
        }
        // The currency comes from the open offer and not from the request, so a counter-offer
        // can't change it. The terms are completed before the first write.
        const terms = completeTerms(offered, open.terms.currency);
        const { quoteVersion } = open;
        const { expiresAt } = terms;
        // Both calls count from the deal as it was loaded: with version 2 open, that one becomes
        // 'superseded' and version 3 is stored as 'countered', for the same quotation.
        await closeOffer(transaction, deal, 'superseded');
        await storeOffer(transaction, deal, {
          status: 'countered',
          quoteVersion,
          terms,
          expiresAt,
        });
      }),
    'offer.negotiate',
  );
  const canRespond = (details: BargainDetails) => details.canRespond;
  act(bargainAccept, close('accepted', canRespond), 'offer.negotiate');
  act(bargainReject, close('rejected', canRespond), 'offer.negotiate');
  act(
    bargainWithdraw,
    close('withdrawn', ({ canWithdraw }) => canWithdraw),
    'offer.negotiate',
  );
}
