import { useSlice } from '../../../../workspace/screens/useWorkspace';
import {
  listingForms,
  type MarketListingFormState,
  openFormOf,
} from '../../../listings/listingForm';

/** The listing that is being written. */
export const useListingForm = (): MarketListingFormState => useSlice(listingForms, openFormOf);
