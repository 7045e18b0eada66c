/*
 * Carries out the business's side of a bargain over a job request, and tells the client about it.
 * A proposal is made from the typed draft and checked before it is stored; the draft is dropped
 * and the client told after that has succeeded. Declining and deleting ask the person first, and
 * take the request out of the incoming list once the server call has come through. The server work
 * of these actions runs inside `attempt`, which is given the title and text for a failure.
 */
import { policies } from '../policies/policies';
import {
  type BrovikJobRequest,
  deleteBrovikJobRequest,
  updateJobRequestWorkflowStage,
} from '../records/work/jobRequests';
import { workspaceAlert } from '../workspace/alerts';
import { business } from '../workspace/business/business';
import { createNotification } from '../workspace/telling/notifications';
import { sendBrovikPush } from '../workspace/telling/pushes';
import type { Workspace } from '../workspace/workspace.types';
import { bargains, draftOf, dropTerms } from './bargains';
import { hideIncomingRequest } from './jobRequests';
import { attempt, storeMove } from './moves';
import {
  amountOf,
  isMarketPurchase,
  proposedTerms,
  type RequestTerms,
  termsOf,
  termsProblem,
} from './terms';

export const clientNameOf = (request: BrovikJobRequest): string => request.clientName || 'Client';

/**
 * The keys are the names of the pushes, while `type` goes into the stored notification. The
 * messages begin with a verb because `tellSender` puts the name of the business before them, as in
 * "Tailor Business declined your job request."
 */
const announcements = {
  'brovik-job-terms-proposed': {
    type: 'brovik_job_terms_proposed',
    title: 'Tailor Sent Job Terms',
    message: 'sent pricing and withdrawal terms for your approval.',
  },
  'brovik-job-request-accepted': {
    type: 'brovik_job_request_accepted',
    title: 'Terms Accepted — Order Preparation',
    message: 'accepted the approved terms. Your order is now being prepared.',
  },
  'brovik-job-request-declined': {
    type: 'brovik_job_request_declined',
    title: 'Job Request Declined',
    message: 'declined your job request.',
  },
};

/**
 * Replaces the wording of the notification alone: the push keeps its usual name for a market
 * proposal too.
 */
const marketTerms = {
  type: 'brovik_market_terms_proposed',
  title: 'Market Bargain Updated',
  message: 'sent a ready-to-wear price and delivery proposal for your approval.',
};

/** Tells the client of a step that is stored. Never fails. */
export async function tellSender(
  workspace: Workspace,
  request: BrovikJobRequest,
  push: keyof typeof announcements,
): Promise<void> {
  const { id, senderUid } = request;
  // Without a sender there is nobody to address, so neither a push nor a notification is made.
  if (!senderUid) return;
  const isMarketProposal = push === 'brovik-job-terms-proposed' && isMarketPurchase(request);
  const { type, title, message } = isMarketProposal ? marketTerms : announcements[push];
  const name = request.businessName || business.of(workspace).businessName || 'Tailor Business';
  await sendBrovikPush(senderUid, push, id);
  await createNotification(workspace, {
    type,
    title,
    message: `${name} ${message}`,
    clientUid: senderUid,
    clientName: clientNameOf(request),
    clientPhone: request.clientPhone,
    sourceId: id,
    priority: 'high',
    action: { target: 'individual_client_requests', requestId: id },
  });
}

/** Why a garment can't be sold now. Its charges are laid down by the office. */
function marketProblem(
  workspace: Workspace,
  { isMarket, isDelivered }: RequestTerms,
  deliveryFee: number,
): [title: string, message: string] | null {
  // The first reason found is the one shown, so the order counts: the policy as a whole, then its
  // percentages, and last the fee that the business can type itself.
  if (!isMarket) return null;
  const { marketPolicy: policy } = policies.of(workspace);
  if (!policy.configured) {
    return [
      'CC-BM Market Policy Unavailable',
      'Market bargaining cannot proceed until Ridaviv Ozozaz configures Market Vantic and DGC governance.',
    ];
  }
  if (policy.vanticPercent <= 0) {
    return [
      'Market Vantic Required',
      'Ridaviv Ozozaz must set a Market Vantic percentage before Market transactions can proceed.',
    ];
  }
  // The delivery charge and fee matter just for a delivered garment. With `vanticPercent` 5 and
  // `dgcPercent` 0, a garment that isn't delivered passes here, while a delivered one stops at the
  // next check.
  if (!isDelivered) return null;
  if (policy.dgcPercent <= 0) {
    return [
      'Market DGC Required',
      'Ridaviv Ozozaz must set a Delivery Gateway Charge percentage before a delivery Market bargain can proceed.',
    ];
  }
  if (deliveryFee > 0) return null;
  return [
    'Delivery Fee Required',
    'Enter the delivery amount for this buyer address before sending the proposal.',
  ];
}

/** The business sends the terms that were typed, as its first proposal or as a counter-offer. */
export async function proposeJobTerms(
  workspace: Workspace,
  request: BrovikJobRequest,
): Promise<boolean> {
  const terms = termsOf(request);
  const { typed } = draftOf(bargains.of(workspace).drafts, request);
  const proposed = proposedTerms(terms, typed);
  // Without delivery the fee is 0, whatever the field still holds.
  const marketDeliveryFee = terms.isDelivered ? amountOf(typed.deliveryFee) : 0;
  // The market is looked at after the terms themselves have passed, so one problem is shown at a
  // time. A problem ends the call with false, and the draft stays as it was typed.
  const problem =
    termsProblem('tailor', terms, proposed) ?? marketProblem(workspace, terms, marketDeliveryFee);
  if (problem) {
    workspaceAlert(workspace, 'warning', ...problem);
    return false;
  }
  const failure: [string, string] = ['Send Proposal Failed', 'Unable to send proposal.'];
  return attempt(workspace, failure, async () => {
    // For a job that isn't a market purchase, the spread of false adds nothing: the two market
    // fields are left out, not sent as 0 or false. The version goes up by one, say from 2 to 3.
    // `draftOf` compares versions, so a draft typed against version 2 no longer fills the fields.
    const stored = await storeMove(workspace, request, {
      ...proposed,
      ...(terms.isMarket && { marketDeliveryFee, marketApplyVat: typed.applyVat }),
      negotiationStatus: 'tailor_proposed',
      proposalVersion: terms.version + 1,
    });
    // This has to follow the storing: if that throws, the typed terms are still there for another
    // try.
    dropTerms(workspace, request.id);
    await tellSender(workspace, stored, 'brovik-job-terms-proposed');
    const [title, message] = terms.isMarket
      ? [
          'Market Proposal Sent',
          'The negotiated garment, delivery and governed charge terms were sent to the buyer.',
        ]
      : ['Proposal Sent', 'Pricing and withdrawal terms were sent to the client.'];
    workspaceAlert(workspace, 'success', title, message);
  });
}

export function declineJobRequest(workspace: Workspace, request: BrovikJobRequest): void {
  // Nothing runs until the button in the alert below is pressed. The function itself returns at
  // once, so its caller can't tell which answer was given.
  const decline = () =>
    attempt(workspace, ['Decline Failed', 'Unable to decline this request.'], async () => {
      const stored = await updateJobRequestWorkflowStage(request.id, 'rejected');
      // An empty result becomes an error, so that `attempt` handles it like other failures. The
      // request then stays in the list, and the client isn't told of a step that wasn't stored.
      if (!stored) throw new Error('This request isn’t there any more.');
      hideIncomingRequest(workspace, request.id);
      await tellSender(workspace, stored, 'brovik-job-request-declined');
    });
  workspaceAlert(workspace, 'warning', 'Decline Request', 'Decline this job request?', [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Decline', style: 'destructive', onPress: () => void decline() },
  ]);
}

/** The client keeps theirs, and waits for no answer and no order: the server declines it. */
export function deleteIncomingRequest(workspace: Workspace, request: BrovikJobRequest): void {
  const { id } = request;
  const failure: [string, string] = ['Delete Failed', 'Unable to delete this incoming job.'];
  const remove = () =>
    attempt(workspace, failure, async () => {
      // The row leaves the list after the server call, so a failed deletion keeps it in view.
      // Unlike `declineJobRequest`, this doesn't call `tellSender`.
      await deleteBrovikJobRequest(id);
      hideIncomingRequest(workspace, id);
      workspaceAlert(workspace, 'success', 'Deleted', 'Incoming job removed from the list.');
    });
  const question =
    'Do you want to delete it from the list? The client is told that you decline it.';
  workspaceAlert(workspace, 'warning', 'Delete Incoming Job', question, [
    { text: 'No', style: 'cancel' },
    { text: 'Yes', style: 'destructive', onPress: () => void remove() },
  ]);
}
