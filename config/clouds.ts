/*
 * Settles, once while loading, which addresses serve for signing in to Google and Microsoft and
 * for reaching their files. The choice hangs on the environment's database address being exactly
 * that of the local server: a development build with a backend address of its own gets the public
 * services.
 */
import { localServerAddress } from '@/platform/network/localServer';
import { ORVANTA_DATABASE_URL } from './environment';

/** The local server also takes the place of Google and Microsoft. */
const isLocal = ORVANTA_DATABASE_URL === localServerAddress;
const local = `${localServerAddress}/clouds`;

/** Where people sign in on a page. */
export interface SignInPage {
  clientId: string;
  page: string;
  tokens: string;
}

interface GoogleCloud {
  /** Null where the phone signs people in. */
  signIn: SignInPage | null;
  userInfo: string;
  drive: string;
  upload: string;
}

/**
 * Only the local variant has a sign-in page, so callers must handle null before they read its
 * fields.
 */
export const GOOGLE: GoogleCloud = isLocal
  ? {
      signIn: {
        clientId: 'local',
        page: `${local}/google/oauth/authorize`,
        tokens: `${local}/google/oauth/token`,
      },
      userInfo: `${local}/google/userinfo`,
      drive: `${local}/google/drive`,
      upload: `${local}/google/upload`,
    }
  : {
      signIn: null,
      userInfo: 'https://openidconnect.googleapis.com/v1/userinfo',
      drive: 'https://www.googleapis.com/drive/v3',
      upload: 'https://www.googleapis.com/upload/drive/v3',
    };

interface MicrosoftCloud {
  signIn: SignInPage;
  graph: string;
}

/**
 * Signs in on a page in both cases. Without a configured client id the text "unset" is sent in its
 * place, so loading does not fail for want of it.
 */
export const MICROSOFT: MicrosoftCloud = isLocal
  ? {
      signIn: {
        clientId: 'local',
        page: `${local}/microsoft/oauth/authorize`,
        tokens: `${local}/microsoft/oauth/token`,
      },
      graph: `${local}/microsoft/graph`,
    }
  : {
      signIn: {
        clientId: process.env.EXPO_PUBLIC_MICROSOFT_CLIENT_ID || 'unset',
        page: 'https://login.microsoftonline.com/common/oauth2/v2.0/authorize',
        tokens: 'https://login.microsoftonline.com/common/oauth2/v2.0/token',
      },
      graph: 'https://graph.microsoft.com/v1.0',
    };
