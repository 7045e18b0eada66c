/*
 * Prepares, sends and answers offers of work to a linked business. Drafts are kept per order in
 * the desk's state; sending checks the chosen draft for scope conflicts and missing terms, turns
 * it into terms with copied measurements and styles, and files the created offer in that same
 * state. Accepting, declining and countering act on an existing offer instead. Each of these
 * server calls is followed by a reload before its success is told, and a failed call rejects to
 * the caller.
 */
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { clientBook } from '../clients/book/clientBook';
import { linkedBusinesses } from '../clients/book/colleagues';
import { isNewer, styleReferencesOf } from '../orders/orderFacts';
import { orderOf } from '../orders/orders';
import { amountIn } from '../records/money/formatAmount';
import type { BrovikClient } from '../records/people/clients';
import type { BrovikOrder } from '../records/work/orders';
import {
  acceptSubletOffer,
  type BrovikSubletOffer,
  counterSubletOffer,
  createSubletOffer,
  declineSubletOffer,
  newOfferId,
} from '../records/work/subletOffers';
import { workspaceAlert } from '../workspace/alerts';
import { business } from '../workspace/business/business';
import { loadAfterStep } from '../workspace/jobs';
import type { Workspace } from '../workspace/workspace.types';
import { findScopeConflicts, type SubletOfferDraft, type SubletScope, scopeText } from './scopes';
import { draftOf, reloadSublets, subletDesk, tellOfSublets } from './subletDesk';
import { sublets } from './sublets';

/**
 * What the receiving business may get to see of the order. Requests bring measurements along; those that the
 * business has taken itself stand in its book. The newer ones count.
 */
export function sharedOf(order: BrovikOrder, book: readonly BrovikClient[]) {
  const client = book.find(({ id }) => id === order.clientId);
  // Blank values don't count as taken: a client whose entries are all blank leaves the order's own
  // measurements in use.
  const taken = client?.measurements.filter(({ value }) => value.trim()) ?? [];
  // The book wins if the order has no measurements, or if the client was measured later than the
  // order counts from. The assertion on the client holds because a filled list can only come from
  // a client that was found.
  const isOwn =
    taken.length > 0 && (!order.measurements.length || isNewer(client!.measuredAt, order));
  const takenBy = isOwn ? 'tailor' : 'client';
  return {
    measurements: (isOwn ? taken : order.measurements).map((entry) => ({ ...entry, takenBy })),
    styles: styleReferencesOf(order).map((reference) => ({ ...reference })),
  };
}

/**
 * Merges into the draft of the order that is selected at that moment. The draft is read inside the
 * update, so quick edits in a row build on each other instead of overwriting.
 */
export const editDraft = (workspace: Workspace, edits: Partial<SubletOfferDraft>): void =>
  subletDesk.change(workspace, (now) => ({
    drafts: { ...now.drafts, [now.parentOrderId]: { ...draftOf(now), ...edits } },
  }));

/**
 * Picking a stage also leaves the "whole" mode. With Cutting and Sewing chosen, toggling Sewing
 * leaves Cutting; toggling it again puts Sewing at the end.
 */
export function toggleSubletStage(workspace: Workspace, stage: string): void {
  const { scopeItems } = draftOf(subletDesk.of(workspace));
  editDraft(workspace, {
    scopeMode: 'parts',
    scopeItems: scopeItems.includes(stage)
      ? scopeItems.filter((each) => each !== stage)
      : [...scopeItems, stage],
  });
}

/** The scope itself is looked at apart. */
export const areTermsComplete = (draft: SubletOfferDraft): boolean =>
  Boolean(amountIn(draft.amount)) &&
  [draft.completionDate, draft.handoverMethod, draft.returnMethod].every((text) => text.trim());

/**
 * Stages and words may still be in the draft after switching to the whole job. They are dropped
 * here, so a whole job with Sewing still ticked is sent with no items.
 */
const scopeOf = ({ scopeMode, scopeItems, customScope }: SubletScope): SubletScope =>
  scopeMode === 'whole'
    ? { scopeMode, scopeItems: [], customScope: '' }
    : { scopeMode, scopeItems, customScope };

/**
 * Both checks end in an alert and send nothing. Conflicts come first; a draft without any scope
 * has none, so it falls through to the message about incomplete terms.
 */
export async function sendSubletOffer(workspace: Workspace): Promise<void> {
  const { parentOrderId } = subletDesk.of(workspace);
  const draft = draftOf(subletDesk.of(workspace));
  const order = orderOf(workspace, parentOrderId);
  const conflicts = findScopeConflicts(draft, parentOrderId, sublets.of(workspace).sublets);
  if (conflicts.length) {
    const ids = conflicts.map(({ id }) => id).join(', ');
    const message = `This production responsibility is already covered by an active child Sublet (${ids}). Choose a different scope or complete/cancel the existing Sublet first.`;
    workspaceAlert(workspace, 'info', 'Sublet Scope Already Active', message);
    return;
  }
  // Looked up again when sending, so a link that has left the list of colleagues since it was
  // chosen counts as incomplete.
  const receiver = linkedBusinesses
    .of(workspace)
    .businessColleagues.find((each) => each.b2bRelationshipId === draft.relationshipId);
  if (!order || !receiver || !scopeText(draft) || !areTermsComplete(draft)) {
    const message =
      'Select an Order, define a non-overlapping work scope, choose an Active B2B receiving T/B, and complete the required offer terms.';
    workspaceAlert(workspace, 'info', 'Sublet Offer Incomplete', message);
    return;
  }
  tellOfSublets(workspace, 'Sending Sublet offer…');
  const shared = sharedOf(order, clientBook.of(workspace).clients);
  // Left-out measurements or styles go as empty lists, so the terms have the same fields either
  // way.
  const terms = {
    parentOrderId,
    parentOrderSerial: order.serialNo,
    b2bRelationshipId: receiver.b2bRelationshipId,
    originBusinessUid: workspace.me,
    originShopId: business.of(workspace).stableShopId,
    receivingBusinessUid: receiver.authoritativeBusinessUid,
    receivingShopId: receiver.shopId,
    ...scopeOf(draft),
    amount: draft.amount,
    completionDate: draft.completionDate,
    materialResponsibility: draft.materialResponsibility,
    measurementsSnapshot: draft.includesMeasurements ? shared.measurements : [],
    styleReferencesSnapshot: draft.includesStyles ? shared.styles : [],
    handoverMethod: draft.handoverMethod,
    returnMethod: draft.returnMethod,
    notes: draft.notes,
  };
  const form = {
    kept: draft.sent,
    // Files the request under the order it was sent for, even if another one has been selected
    // since. Whatever was typed in that draft meanwhile stays; the copy from the start is used
    // only if the draft is gone.
    keep: (sent: SentRequest) =>
      subletDesk.change(workspace, ({ drafts }) => ({
        drafts: { ...drafts, [parentOrderId]: { ...(drafts[parentOrderId] ?? draft), sent } },
      })),
    newId: () => newOfferId(workspace.me),
  };
  // If this rejects, nothing below runs, so the draft stays with the request kept in it and can be
  // sent again.
  const offer = await sendOnce(terms, form, ({ id, earlier }) =>
    createSubletOffer(id, terms, earlier),
  );
  // The offer is put into the list along with its id as the open one, so it can be shown before
  // the reload. Taking the order's key out of the drafts removes just this draft; those of other
  // orders stay.
  subletDesk.change(
    workspace,
    ({ subletOffers, drafts: { [parentOrderId]: _sent, ...drafts } }) => ({
      subletOffers: [offer, ...subletOffers],
      subletSection: 'outgoing',
      openOfferId: offer.id,
      parentOrderId: '',
      drafts,
    }),
  );
  await loadAfterStep(workspace, () => reloadSublets(workspace));
  tellOfSublets(workspace, 'Sublet offer sent. Round 1 is now immutable.');
}

export async function respondToSubletOffer(
  workspace: Workspace,
  offer: BrovikSubletOffer,
  action: 'accept' | 'decline',
): Promise<void> {
  const isAccepted = action === 'accept';
  tellOfSublets(workspace, isAccepted ? 'Accepting Sublet offer…' : 'Declining Sublet offer…');
  // Both calls take the offer alone, so one line serves either answer. If it rejects, neither the
  // reload nor the closing text follows.
  await (isAccepted ? acceptSubletOffer : declineSubletOffer)(offer);
  await loadAfterStep(workspace, () => reloadSublets(workspace));
  tellOfSublets(
    workspace,
    isAccepted
      ? 'Sublet offer accepted and authoritative child Sublet created.'
      : 'Sublet offer declined.',
  );
}

export async function sendSubletCounteroffer(
  workspace: Workspace,
  offer: BrovikSubletOffer,
  proposal: Parameters<typeof counterSubletOffer>[2],
): Promise<void> {
  tellOfSublets(workspace, 'Sending counteroffer…');
  // The sender's own id goes along, since either business may be the one that counters.
  await counterSubletOffer(offer, workspace.me, proposal);
  await loadAfterStep(workspace, () => reloadSublets(workspace));
  tellOfSublets(workspace, 'Counteroffer sent as a new immutable negotiation round.');
}
