/*
 * Carries out a change to the link between two businesses and, for a step with a question, has the
 * person confirm it first. One table holds the server call and the wording of each step, and its
 * keys are also the type of a step. The caller confirms first and passes the move as the callback,
 * since the move itself asks nothing.
 */
import { reloadLinkedBusinesses, tellOfLinks } from '../clients/book/colleagues';
import {
  acceptB2BRelationship,
  type BrovikB2BRelationship,
  declineB2BRelationship,
  endB2BRelationship,
  suspendB2BRelationship,
} from '../records/people/partnerships';
import { workspaceAlert } from '../workspace/alerts';
import { loadAfterStep } from '../workspace/jobs';
import type { Workspace } from '../workspace/workspace.types';

/**
 * An entry with a question must have a title and an answer too, as the dialog reads all three.
 * Accepting has none of them, so it runs at once.
 */
const steps = {
  accept: {
    write: acceptB2BRelationship,
    doing: 'Accepting B2B handshake…',
    done: 'B2B relationship established.',
  },
  decline: {
    write: declineB2BRelationship,
    doing: 'Declining B2B handshake…',
    done: 'B2B handshake declined.',
    title: 'Decline Handshake',
    question: 'This can’t be undone: you and this business can’t become partners later.',
    answer: 'Decline',
  },
  suspend: {
    write: suspendB2BRelationship,
    doing: 'Suspending B2B relationship…',
    done: 'B2B relationship suspended.',
    title: 'Suspend Relationship',
    question: 'This can’t be undone: neither of you can offer the other new work from then on.',
    answer: 'Suspend',
  },
  end: {
    write: endB2BRelationship,
    doing: 'Ending B2B relationship…',
    done: 'B2B relationship ended.',
    title: 'End Relationship',
    question: 'This can’t be undone: neither of you can offer the other new work from then on.',
    answer: 'End Relationship',
  },
};

export type LinkStep = keyof typeof steps;

/** Changes what two businesses are to each other. If that is refused, the list shows how they stand now. */
export async function moveLink(
  workspace: Workspace,
  { id }: BrovikB2BRelationship,
  step: LinkStep,
): Promise<void> {
  const { write, doing, done } = steps[step];
  tellOfLinks(workspace, doing);
  try {
    await write(id);
  } catch (error) {
    // Not awaited, so the refusal reaches the caller without waiting for the list. It needs its
    // own catch, or a failed reload would be an unhandled rejection.
    reloadLinkedBusinesses(workspace).catch((problem) =>
      console.warn('[BrovikManagerNative] no relationships', problem),
    );
    // Passed on because the caller has to show why the step failed; the success text below is then
    // not reached.
    throw error;
  }
  await loadAfterStep(workspace, () => reloadLinkedBusinesses(workspace));
  tellOfLinks(workspace, done);
}

/** Asks first, unless the step can be taken back. */
export function confirmLinkStep(workspace: Workspace, step: LinkStep, go: () => void): void {
  const chosen = steps[step];
  if (!('question' in chosen)) return go();
  const { title, question, answer } = chosen;
  workspaceAlert(workspace, 'warning', title, question, [
    { text: 'Cancel', style: 'cancel' },
    { text: answer, style: 'destructive', onPress: go },
  ]);
}

/** The other business's shop id. */
export const peerShopIdOf = (me: string, link: BrovikB2BRelationship): string =>
  (link.businessAUid === me ? link.businessBShopId : link.businessAShopId) || 'Registered T/B';
