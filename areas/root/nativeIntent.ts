import { ORVANTA_LINK_SCHEME } from '@/navigation/linkScheme';

/** Links that trigger an action instead of opening a screen. */
const actions = ['chat-action', 'incoming-call'].map((name) => `${ORVANTA_LINK_SCHEME}://${name}`);

/** The route for a link that Android passes to the app; null to stay. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }) {
  const isAction = actions.some((action) => path.startsWith(action));
  if (!isAction) return path;
  return initial ? '/' : null;
}
