import { IS_ORVANTA_PRODUCTION } from '@/config/environment';

/** What the app's own links begin with, as the build registers it with Android. */
export const ORVANTA_LINK_SCHEME = IS_ORVANTA_PRODUCTION ? 'orvanta' : 'orvantastaging';
