import { ORVANTA_LINK_SCHEME } from '@/navigation/linkScheme';

/** Links that ask for something to be done, and name no screen. */
const actions = ['chat-action', 'incoming-call'].map((name) => `${ORVANTA_LINK_SCHEME}://${name}`);

/** Says where the router leads for a link that Android hands to the app. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }) {
  const isAction = actions.some((action) => path.startsWith(action));
  if (!isAction) return path;
  return initial ? '/' : null;
}
