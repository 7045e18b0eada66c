/*
 * Submits a confirmed case and marks it as submitted in the store. It checks fresh progress from
 * the server first, and an error thrown on the way ends the task before the phase changes. If the
 * submission itself fails, the server's progress decides whether it counts.
 */
import { isAskedAgain, missingEvidence } from '@/contract/verification/rules';
import { getHumanVerificationProgress } from '../requests/cases';
import { submitHumanVerificationCase } from '../requests/evidence';
import type { Locations } from './locations';

/** Submits the case for review. */
export async function submit(locations: Locations): Promise<void> {
  const { store, tasks } = locations;
  const { progress: opened, isConfirmed } = store.getState();
  if (!opened || !isConfirmed) {
    tasks.tell('Review the saved evidence and confirm it before submitting.');
    return;
  }
  const { id } = opened.case;
  const failure = 'Verification is incomplete. No submission has been confirmed.';
  await tasks.run({ failure }, async () => {
    // Read again because the copy in the store may be older than the last change on the server.
    const { progress } = await getHumanVerificationProgress(id);
    if (progress.locked) throw new Error('This case is not open for corrections.');
    // Comes before the general check, so that a reopened residence gets the message that says what
    // to do.
    if (isAskedAgain(progress, 'residence')) {
      throw new Error(
        'Ridaviv Ozozaz reopened your residence. Save your residence and collect fresh GPS evidence before resubmitting.',
      );
    }
    if (missingEvidence(progress).length > 0) {
      throw new Error(
        'Evidence is incomplete. Review your identity, NIN evidence, face evidence and locations before submitting.',
      );
    }
    await submitHumanVerificationCase(id).catch(async (error) => {
      // If only the reply was lost, the case is submitted.
      const after = await getHumanVerificationProgress(id).catch(() => null);
      // The case was open just before, so a lock now is taken as the submission having arrived. If
      // this read fails too, or the case is still open, the first error is the one reported.
      if (!after?.progress.locked) throw error;
    });
    store.setState({ phase: 'submitted' });
  });
}
