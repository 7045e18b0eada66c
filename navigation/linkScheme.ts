import { IS_ORVANTA_PRODUCTION } from '@/config/environment';

/** The scheme of the app's own links, as registered with Android. */
export const ORVANTA_LINK_SCHEME = IS_ORVANTA_PRODUCTION ? 'orvanta' : 'orvantastaging';
