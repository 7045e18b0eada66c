import { isActionLink } from '@/navigation/linkScheme';

/** The route for a link that Android passes to the app; null to stay. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }) {
  if (!isActionLink(path)) return path;
  return initial ? '/' : null;
}
