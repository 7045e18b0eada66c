import { type Loader, loads } from '../jobs';
import { useSlice } from './useWorkspace';

/** Whether records can be counted: the server has sent them, or the phone has some from before. */
export const useIsKnown = (
  loaders: readonly Loader[],
  ...records: readonly (readonly unknown[])[]
): boolean =>
  useSlice(loads, (now) => loaders.every(({ what }) => now[what]?.hasLoaded)) ||
  records.some(({ length }) => length > 0);

/** How many records there are, for people: a dash until they can be counted. */
export const useCount = (
  loader: Loader,
  records: readonly unknown[],
  count = records.length,
): number | string => (useIsKnown([loader], records) ? count : '—');
