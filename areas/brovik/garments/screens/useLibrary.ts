/*
 * Gives a picker one kind of library entries and the words for when there are none. Entries go
 * first: once there are some, neither loading nor a failure is reported.
 */
import { loads } from '../../workspace/jobs';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { library, libraryLoaders } from '../library';

const notices = {
  garments: {
    none: 'No garments are currently available in the Orvanta Garment Library.',
    failed: 'Garment Library could not be loaded. You can still type the garment name manually.',
  },
  fabrics: {
    none: 'No fabrics are currently available in the Orvanta Fabric Library.',
    failed: 'Fabric Library could not be loaded. Custom fabric names remain available.',
  },
};

/** All that can be chosen from, and while there is nothing, whether it loads or why not. */
export function useLibrary<Kind extends 'garments' | 'fabrics'>(kind: Kind) {
  const entries = useSlice(library, (now) => now[kind]);
  const state = useSlice(loads, (now) => now[libraryLoaders[kind].what]);
  // No state yet counts as loading, so the notice of an empty library doesn't flash up before the
  // first load.
  const isLoading = !entries.length && (state?.status ?? 'loading') === 'loading';
  // An empty library that has loaded before gets `none`, not `failed`.
  const hasFailed = !entries.length && !isLoading && !state?.hasLoaded;
  const { none, failed } = notices[kind];
  const notice = entries.length || isLoading ? '' : hasFailed ? failed : none;
  return { entries, isLoading, hasFailed, notice };
}
