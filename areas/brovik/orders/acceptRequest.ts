/*
 * Turns a request whose terms are settled into the beginnings of an order. Acceptance is stored
 * first, then the client is entered into the book, and then the job form opens with the agreed
 * terms; the order itself isn't saved here. Accepting and resuming both end in `openAccepted`,
 * which looks for an order or a form that already belongs to the request before it fills in
 * anything. So acceptance can be interrupted at the form and taken up again.
 */
import { type Fields, numberOf, timeOf } from '@/base/fields';
import { findClient, findLinkedClient, saveClient } from '../clients/book/clientBook';
import { fillSheet, worksheet } from '../clients/measurements/worksheet';
import { typedAmount } from '../records/money/formatAmount';
import { linkedClientId } from '../records/people/clients';
import type { BrovikJobRequest } from '../records/work/jobRequests';
import type { BrovikOrder } from '../records/work/orders';
import { type Wish, wishOf } from '../records/work/wish';
import { clientNameOf } from '../requests/businessTerms';
import { storeMove } from '../requests/moves';
import { termsOf } from '../requests/terms';
import { workspaceAlert } from '../workspace/alerts';
import { frame } from '../workspace/frame';
import { sendCommandCenterAuditEvent } from '../workspace/telling/history';
import type { RequestAcceptance, Workspace } from '../workspace/workspace.types';
import { type BrovikJobForm, carryRequest, hasUnsavedJob, jobForm, takeUpDraft } from './jobForm';
import { orders, ordersLoader } from './orders';

/** What the client has approved, or has proposed last. */
const isAcceptable = (request: BrovikJobRequest): boolean =>
  ['approved', 'countered'].includes(termsOf(request).negotiation);

/**
 * Returns false, with nothing stored, if the terms aren't settled. True means that the acceptance
 * is stored, not that there is an order: the form may still be waiting for an answer or for
 * saving. A failure of `storeMove` goes to the caller.
 */
async function acceptIncomingJobRequest(
  workspace: Workspace,
  request: BrovikJobRequest,
): Promise<boolean> {
  if (!isAcceptable(request)) {
    workspaceAlert(
      workspace,
      'warning',
      'Agreement Required',
      'The latest commercial terms must first be accepted by the receiving party.',
    );
    return false;
  }
  // Comes before the client and the form, so a refused move leaves both untouched. What follows
  // uses the returned request, not the one that was passed in.
  const accepted = await storeMove(workspace, request, {
    negotiationStatus: 'tailor_accepted',
    acceptedAt: Date.now(),
  });
  // The audit event isn't awaited, so the form doesn't wait for it.
  const { id, senderUid } = accepted;
  void sendCommandCenterAuditEvent(workspace, 'job_request_accepted', 'Client request accepted', {
    requestId: id,
    clientUid: senderUid,
    clientName: clientNameOf(accepted),
    clientPhone: accepted.clientPhone,
    workflowStage: accepted.workflowStage,
    status: accepted.status,
  });
  await openAccepted(workspace, accepted);
  return true;
}

/** Enters the client into the book, with the measurements that came along. Returns the entry's id. */
async function enterClient(workspace: Workspace, request: BrovikJobRequest): Promise<string> {
  // Worked out before the `try`, so that there is an id to return even if the book can't be read
  // or written. An entry that is already linked to the client wins over it, whatever its id.
  const id = linkedClientId(workspace.me, request.senderUid);
  try {
    const linked = await findLinkedClient(workspace, request.senderUid);
    if (linked) return linked.id;
    await saveClient(workspace, id, {
      uid: request.senderUid,
      name: clientNameOf(request),
      phone: request.clientPhone,
      type: 'Client',
      source: 'incoming_job_request',
      measurements: request.measurements,
    });
  } catch (error) {
    // The order names the client anyway.
    console.warn('[BM-IWF] client creation sync failed', error);
  }
  return id;
}

/** Goes on with the order of an accepted request: as it was left, or from what was agreed. */
async function openAccepted(workspace: Workspace, request: BrovikJobRequest): Promise<void> {
  const existing = orders
    .of(workspace)
    .orders.find(({ jobRequestId }) => jobRequestId === request.id);
  // An order past its draft is shown with its details and never filled in again. The client isn't
  // entered anew either.
  if (existing && existing.status !== 'draft') {
    frame.change(workspace, { activeTab: 'businessOrders', orderDetail: existing.id });
    return;
  }
  // The form may already hold this very request, as a saved draft or as a seed that was never
  // saved; the draft counts first. It is then only opened, and keeps what was typed.
  const form = jobForm.of(workspace);
  const carried = form.savedDraftOrder ?? form.acceptedOrderSeed;
  const isInForm = carried?.jobRequestId === request.id;
  const clientId = await enterClient(workspace, request);
  worksheet.change(workspace, { measurementClientId: clientId });
  // Runs at once or after "Replace". A form that holds the request is reopened, otherwise a saved
  // draft is taken up, and only without either is the form filled from the request.
  const open = () => {
    if (isInForm) jobForm.change(workspace, { newJobFormOpen: true });
    else if (existing) takeUpDraft(workspace, existing);
    else prefillOrderFromAcceptedRequest(workspace, request, clientId);
    orders.change(workspace, { businessOrdersSubTab: 'manual' });
    frame.change(workspace, { activeTab: 'businessOrders' });
  };
  // Only unsaved work on another job leads to the question. By then the client is in the book and
  // chosen for the worksheet, so "Not Now" leaves just the form as it was.
  if (isInForm || !hasUnsavedJob(workspace)) return open();
  workspaceAlert(
    workspace,
    'info',
    'Unfinished Job',
    'There is an unsaved job in the form. Replace it with this request? If not, you find the request under Incoming Orders.',
    [
      { text: 'Not Now', style: 'cancel' },
      { text: 'Replace', onPress: open },
    ],
  );
}

function prefillOrderFromAcceptedRequest(
  workspace: Workspace,
  request: BrovikJobRequest,
  clientId: string,
): void {
  const client = {
    clientId,
    clientName: clientNameOf(request),
    clientPhone: request.clientPhone,
  };
  // There may be no entry, if entering the client has failed; the sheet is then left alone.
  // Measured on 3 March and requested on 5 March, the request's figures go in; measured on 7
  // March, or at the very same moment, the tailor's stay.
  const inBook = findClient(workspace, clientId);
  // What the tailor has measured since counts more.
  if (inBook && inBook.measuredAt < timeOf(request.createdAt)) {
    fillSheet(workspace, inBook, request.measurements);
  }
  // The seed is what the form keeps for the order, the other object what it shows. Both get the
  // same client, so that they can't name different ones.
  const seed = draftOrderOf(request);
  carryRequest(
    workspace,
    { ...seed, ...client },
    { ...fieldsFor(request), ...client, selectedClientId: clientId },
  );
}

/**
 * Amounts become text, as if typed. A zero is passed on as null, so it doesn't count as an agreed
 * amount. Any delivery method but "delivery" becomes "pickup".
 */
const fieldsFor = (request: BrovikJobRequest): Partial<BrovikJobForm> => ({
  ...acceptedWish(request),
  clientUid: request.senderUid,
  // Typed garments have no description of their own.
  description: request.description || request.title,
  fabricCost: typedAmount(termsOf(request).fabricCost || null),
  agreedTotal: typedAmount(request.labourAmount || null),
  deliveryMethod: request.deliveryMethod === 'delivery' ? 'delivery' : 'pickup',
});

/** The same request always leads to the same order, from whichever phone. */
const orderIdOf = ({ id }: BrovikJobRequest): string => `BM-${id}`;

/** With the styles as the client has sent them: what is agreed on stays, whatever becomes of the request. */
function acceptedWish(request: BrovikJobRequest): Wish {
  // The first list with anything in it wins: the snapshot, then the references, then the single
  // image. With an empty snapshot, two references and an image, the two references are kept and
  // the image isn't added to them. Stamps that a style already has stay; only absent ones are
  // filled in.
  const wish = wishOf(request);
  const { styleImage: url } = wish;
  const single: Fields[] = url ? [{ id: 'legacy-style-1', type: 'image', url, sequence: 1 }] : [];
  const lists = [wish.styleReferenceSnapshot, wish.styleReferences, single];
  const styleReferences = lists.find((list) => list.length) ?? [];
  const accepted = { acceptedAt: Date.now(), acceptedBy: request.receiverUid };
  return {
    ...wish,
    styleReferences,
    styleReferenceSnapshot: styleReferences.map((reference) => ({
      ...reference,
      acceptedAt: reference.acceptedAt || accepted.acceptedAt,
      acceptedBy: reference.acceptedBy || accepted.acceptedBy,
    })),
  };
}

/** What the order keeps of the request beside the wish: its parties, and the terms. */
function draftOrderOf(request: BrovikJobRequest): Partial<BrovikOrder> {
  // One reading of the clock serves all the stamps. The serial number takes its last six digits,
  // so 1700000123456 gives `BM-123456`. It differs from one call to the next, while the id depends
  // on the request alone.
  const now = Date.now();
  const { price, fabricCost } = termsOf(request);
  return {
    id: orderIdOf(request),
    serialNo: `BM-${String(now).slice(-6)}`,
    jobRef: request.jobRef,
    jobRequestId: request.id,
    proposalHistory: request.proposalHistory,
    proposalBy: request.proposalBy,
    proposalSentAt: request.proposalSentAt,
    labourAmount: price,
    fabricCost: numberOf(fabricCost),
    policySnapshot: null,
    clientUid: request.senderUid,
    clientPhoto: request.fromPhoto,
    transactionOrigin: 'orvanta_client',
    source: 'accepted_job_request',
    status: 'draft',
    requestedAt: timeOf(request.createdAt) || null,
    acceptedAt: now,
    createdAt: now,
    updatedAt: now,
  };
}

/** Accepted requests wait in the list until they have an order. */
export const jobAcceptance: RequestAcceptance = {
  accept: acceptIncomingJobRequest,
  // Returns before the form is open, so callers have to watch the state. `isUnfinished` says false
  // until the orders have loaded, or requests that have an order would show as waiting for a
  // moment.
  resume: (workspace, request) => void openAccepted(workspace, request),
  isUnfinished: (workspace, { id }) =>
    ordersLoader.hasLoaded(workspace) &&
    !orders.of(workspace).orders.some(({ jobRequestId }) => jobRequestId === id),
};
