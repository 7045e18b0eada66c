import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { type BrovikJobForm, editJob, jobForm } from '../../jobForm';

/** The form as it stands, and how to change it. */
export function useJobForm() {
  const workspace = useWorkspace();
  const form = useSlice(jobForm, (now) => now);
  return {
    form,
    /** The terms of an accepted request can't be changed while the form carries them. */
    isLocked: form.acceptedOrderSeed !== null,
    edit: (edits: Partial<BrovikJobForm>) => editJob(workspace, edits),
  };
}
