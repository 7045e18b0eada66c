import { IS_ORVANTA_PRODUCTION } from '@/config/environment';

/** What the app's own links begin with, as the build registers it with Android. */
export const ORVANTA_LINK_SCHEME = IS_ORVANTA_PRODUCTION ? 'orvanta' : 'orvantastaging';

/** Links that trigger an action, or end one, instead of opening a screen. */
type ActionPath = 'chat-action' | 'incoming-call' | 'signed-in';

const actionPaths: ActionPath[] = ['chat-action', 'incoming-call', 'signed-in'];

const isLinkTo = (link: string, path: ActionPath): boolean =>
  link.startsWith(`${ORVANTA_LINK_SCHEME}://${path}`);

export const isActionLink = (link: string): boolean =>
  actionPaths.some((path) => isLinkTo(link, path));

/** Reads parameters of such a link: "" if one is missing or invalid. Null for other links. */
export function readActionLink(link: string, path: ActionPath): ((name: string) => string) | null {
  if (!isLinkTo(link, path)) return null;
  return (name) => {
    const [, value = ''] = new RegExp(`[?&]${name}=([^&]*)`).exec(link) ?? [];
    try {
      return decodeURIComponent(value);
    } catch {
      return '';
    }
  };
}
