/*
 * Lays the form's edits over the stored business, and a picked logo over the stored one, so that
 * fields and preview show the same values.
 */
import { files } from '@/platform/storage/files';
import { business, businessForm } from '../../business/business';
import { useSlice } from '../useWorkspace';

/** The business as its form shows it. */
export function useEditedBusiness() {
  const stored = useSlice(business, (now) => now);
  const edits = useSlice(businessForm, (now) => now.edits);
  const logo = useSlice(businessForm, (now) => now.logo);
  // The edits come last and win, even where a field was emptied.
  const edited = { ...stored, ...edits };
  return {
    ...edited,
    logoUri: logo ? files.sourceOf(logo.uri) : edited.businessLogoUri,
  };
}
