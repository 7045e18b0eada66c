import { type Loader, loads } from '../jobs';
import { useSlice } from './useWorkspace';

/**
 * Whether records can be counted: the server has sent them, or the phone has some from before. The lists stand in
 * the order of their loaders; loaders without one have to have loaded.
 */
export const useIsKnown = (
  loaders: readonly Loader[],
  ...records: readonly (readonly unknown[])[]
): boolean =>
  useSlice(loads, (now) =>
    loaders.every(({ what }, index) => now[what]?.hasLoaded || !!records[index]?.length),
  );

/** How many records there are, for people: a dash until they can be counted. */
export const useCount = (
  loader: Loader,
  records: readonly unknown[],
  count = records.length,
): number | string => (useIsKnown([loader], records) ? count : '—');
