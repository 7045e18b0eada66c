/*
 * Chooses between the production and the development backend and turns the chosen profile into the
 * addresses that other modules import. All of it happens once, while loading: the profiles are
 * filled from the EXPO_PUBLIC_ settings, the choice is made, and the exported constants are
 * derived from it. A later change of process.env therefore has no effect on them.
 */
import { application } from '@/platform/app/application';
import { localServerAddress } from '@/platform/network/localServer';

interface EnvironmentProfile {
  readonly applicationId: string;
  readonly api: string;
  readonly supabase: string;
  readonly livekit: string;
  readonly mediaPath: string;
  readonly kelboPath: string;
  readonly bcgPath: string | null;
}

export type EnvironmentName = 'production' | 'development';

/**
 * The development id is made from this one by adding ".staging", so a changed setting moves both
 * identities.
 */
const applicationId = process.env.EXPO_PUBLIC_APPLICATION_ID || 'app.orvanta';
/** Never resolved: a production build names its own addresses. */
const unset = 'unset.invalid';

const profiles: Record<EnvironmentName, EnvironmentProfile> = {
  development: {
    applicationId: `${applicationId}.staging`,
    api: process.env.EXPO_PUBLIC_DEVELOPMENT_API_URL || `${localServerAddress}/api`,
    supabase: process.env.EXPO_PUBLIC_DEVELOPMENT_BACKEND_URL || localServerAddress,
    livekit:
      process.env.EXPO_PUBLIC_DEVELOPMENT_MEDIA_SERVER_URL ||
      localServerAddress.replace(/^http/, 'ws'),
    mediaPath: '/media',
    kelboPath: '/media/kelbo/v1',
    bcgPath: '/media/bcg',
  },
  production: {
    applicationId,
    api: process.env.EXPO_PUBLIC_PRODUCTION_API_URL || `https://${unset}`,
    supabase: `${process.env.EXPO_PUBLIC_PRODUCTION_BACKEND_URL || `https://${unset}`}/prod`,
    livekit: process.env.EXPO_PUBLIC_PRODUCTION_MEDIA_SERVER_URL || `wss://${unset}`,
    mediaPath: '',
    kelboPath: '/push/kelbo/v1',
    bcgPath: null,
  },
};

/** The installed application decides; the build's setting only where the platform names none. */
function chooseEnvironment(): EnvironmentName {
  // An id that is null or holds only spaces counts as none. An unknown id throws instead of
  // falling through to the build's name, so a foreign application never picks a backend by its
  // settings.
  const installedId = application.applicationId?.trim() ?? '';
  if (installedId) {
    if (installedId === profiles.production.applicationId) return 'production';
    if (installedId === profiles.development.applicationId) return 'development';
    throw new Error('Unrecognized Orvanta application identity');
  }
  // A missing name means development. A name of spaces alone is not missing: it is trimmed to
  // nothing, matches neither environment and throws.
  const buildName = (process.env.EXPO_PUBLIC_ENVIRONMENT || 'development').trim().toLowerCase();
  if (buildName === 'production' || buildName === 'development') return buildName;
  throw new Error('Invalid Orvanta environment');
}

/**
 * Runs on import, so it has to stay below the profiles that it compares with. If it throws, no
 * importer gets any address.
 */
export const ORVANTA_ENV = chooseEnvironment();
export const IS_ORVANTA_PRODUCTION = ORVANTA_ENV === 'production';
/**
 * Freezing is shallow, which is enough here, as the fields of a profile are texts or null.
 */
export const ORVANTA_ENVIRONMENT = Object.freeze(profiles[ORVANTA_ENV]);

const { api, mediaPath, kelboPath, bcgPath } = ORVANTA_ENVIRONMENT;

export const ORVANTA_API_URL = api;
export const ORVANTA_TOKEN_URL = `${api}/token`;
export const LIVEKIT_URL = ORVANTA_ENVIRONMENT.livekit;
export const ORVANTA_MEDIA_URL = api + mediaPath;
export const ORVANTA_DATABASE_URL = ORVANTA_ENVIRONMENT.supabase;
export const ORVANTA_KELBO_URL = api + kelboPath;
/** Null where no business-card service is configured. */
export const ORVANTA_BCG_URL = bcgPath === null ? null : api + bcgPath;
/** The web site whose page "/invite" tells invited people how to join. */
export const ORVANTA_INVITE_HOST = process.env.EXPO_PUBLIC_INVITE_HOST || (api.split('/')[2] ?? '');
export const ORVANTA_API = { MEDIA_BASE_URL: ORVANTA_MEDIA_URL, PUSH_BASE_URL: ORVANTA_API_URL };

/** What the backend project wants to see of each client; it gives no rights by itself. */
export const BACKEND_CLIENT_KEY =
  (IS_ORVANTA_PRODUCTION
    ? process.env.EXPO_PUBLIC_PRODUCTION_CLIENT_KEY
    : process.env.EXPO_PUBLIC_DEVELOPMENT_CLIENT_KEY) || 'local';

/**
 * Lets callers write a path with or without its leading slash.
 */
const withSlash = (path: string) => (path.startsWith('/') ? path : `/${path}`);

export const pushApiUrl = (path = ''): string => ORVANTA_API.PUSH_BASE_URL + withSlash(path);
export const mediaApiUrl = (path = ''): string => ORVANTA_API.MEDIA_BASE_URL + withSlash(path);
