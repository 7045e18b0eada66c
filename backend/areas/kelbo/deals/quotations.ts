/*
 * Takes a provider's price offer from editable draft to issued version, and then to the buyer's
 * answer. Writes go through changeDeal, which hands the step a deal and a transaction, and each
 * step checks that deal before it stores anything. Two counters guard against stale screens: the
 * draft's revision for the provider, the quotation's version for the buyer. Deals carry their
 * quotations newest first, and the code relies on that order wherever it takes the first one.
 */
import {
  type QuotationDetails,
  quoteAccept,
  quoteDecline,
  quoteDetails,
  quoteIssue,
  quoteSave,
} from '../../../../contract/kelbo/quotations';
import type { Database, Transaction } from '../../../hosted/database';
import { Refusal } from '../../area';
import type { Actor, AnswerAction } from '../acting';
import { changeDeal, isAhead, isSettled, type SeenDeal, viewDeal } from './deal';
import { completeTerms } from './terms';

/** Once an offer is accepted, its terms are the agreement's, and the quotation stays as it is. */
const canEdit = (deal: SeenDeal) => deal.side === 'provider' && deal.mayAct && !isSettled(deal);

/**
 * Only the newest quotation can be answered. With no quotations at all, newest is undefined, so
 * isOpen is false.
 */
function canDecide(deal: SeenDeal): boolean {
  const [newest] = deal.quotations;
  const isOpen = newest?.status === 'issued' && isAhead(newest.expiresAt);
  return deal.side === 'buyer' && deal.mayAct && isOpen && !isSettled(deal);
}

/**
 * The draft goes out only to somebody who can edit it; the buyer gets null. An undecided version
 * has an empty string for decidedAt.
 */
const detailsOf = (deal: SeenDeal): QuotationDetails => ({
  closedBecause: deal.closedBecause,
  currency: deal.currency,
  revision: deal.revision,
  draft: canEdit(deal) ? deal.draft : null,
  canEdit: canEdit(deal),
  canDecide: canDecide(deal),
  versions: deal.quotations.map((quotation) => ({
    ...quotation,
    decidedAt: quotation.decidedAt ?? '',
  })),
  legacy: [],
});

const changed = (message: string) => new Refusal(409, 'changed', message);

function requireDraft(deal: SeenDeal, expectedRevision: number): void {
  if (!canEdit(deal)) throw changed('This quotation can’t be changed any more.');
  if (deal.revision !== expectedRevision) {
    throw changed('Somebody else has changed this draft. Reload it to go on from there.');
  }
}

/**
 * Each write raises the revision, including the one that empties the draft. If two people both
 * loaded revision 4, the first save stores 5 and the second, still expecting 4, is refused in
 * requireDraft.
 */
const storeDraft = (transaction: Transaction, { caseId, revision }: SeenDeal, terms: unknown) =>
  transaction.query(
    `insert into kelbo_quotation_drafts (enquiry_id, revision, terms) values ($1, $2, $3)
     on conflict (enquiry_id)
     do update set revision = excluded.revision, terms = excluded.terms`,
    [caseId, revision + 1, terms],
  );

async function issue(deal: SeenDeal, transaction: Transaction): Promise<void> {
  const { caseId, currency, draft, quotations } = deal;
  if (!draft) throw changed('There is no draft to issue.');
  // The terms are checked again at this point, because a draft that was valid when saved may have
  // passed its expiry date since.
  const terms = completeTerms(draft, currency);
  // This matches every issued row of the case, so it has to run before the insert; afterwards it
  // could catch the new version too.
  await transaction.query(
    `update kelbo_quotations set status = 'superseded' where enquiry_id = $1 and status = 'issued'`,
    [caseId],
  );
  // Versions count up from the newest: after version 2 comes 3, and the first quotation gets 1.
  await transaction.query(
    'insert into kelbo_quotations (enquiry_id, version, terms) values ($1, $2, $3)',
    [caseId, (quotations[0]?.version ?? 0) + 1, terms],
  );
  // Clearing the terms while raising the revision means that a repeated request with the old
  // revision is refused instead of issuing a second version.
  await storeDraft(transaction, deal, null);
}

export function answerQuotations(act: AnswerAction, database: Database): void {
  act(quoteDetails, async ({ enquiryId, perspective }, actor) =>
    detailsOf(await viewDeal(database, actor, { caseId: enquiryId, side: perspective })),
  );

  interface DraftStep {
    enquiryId: string;
    requestId: string;
    expectedRevision: number;
  }
  const changeDraft = (
    { enquiryId, requestId, expectedRevision }: DraftStep,
    actor: Actor,
    step: (deal: SeenDeal, transaction: Transaction) => Promise<unknown>,
  ) =>
    changeDeal(
      database,
      actor,
      { caseId: enquiryId, side: 'provider', requestId },
      async (deal, transaction) => {
        requireDraft(deal, expectedRevision);
        await step(deal, transaction);
      },
    );
  // The terms are taken out first, so the remaining fields are just what changeDraft needs. Only
  // terms that pass completeTerms are stored.
  act(
    quoteSave,
    ({ terms, ...draft }, actor) =>
      changeDraft(draft, actor, (deal, transaction) =>
        storeDraft(transaction, deal, completeTerms(terms, deal.currency)),
      ),
    'offer.negotiate',
  );
  act(quoteIssue, (draft, actor) => changeDraft(draft, actor, issue), 'offer.negotiate');

  interface Decision {
    enquiryId: string;
    requestId: string;
    expectedVersion: number;
  }
  const decide =
    (status: 'accepted' | 'declined') =>
    ({ enquiryId, requestId, expectedVersion }: Decision, actor: Actor) =>
      changeDeal(
        database,
        actor,
        { caseId: enquiryId, side: 'buyer', requestId },
        async (deal, transaction) => {
          // This comes before canDecide so that a buyer looking at an older version learns that
          // there is a newer one, rather than that the offer has closed.
          if (deal.quotations[0]?.version !== expectedVersion) {
            throw changed('There is a newer quotation now.');
          }
          if (!canDecide(deal)) throw changed('This quotation is not open any more.');
          await transaction.query(
            `update kelbo_quotations set status = $3, decided_at = now()
             where enquiry_id = $1 and version = $2`,
            [enquiryId, expectedVersion, status],
          );
        },
      );
  act(quoteAccept, decide('accepted'), 'offer.negotiate');
  act(quoteDecline, decide('declined'), 'offer.negotiate');
}
