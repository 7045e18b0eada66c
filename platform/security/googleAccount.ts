/*
 * Signs a person in with Google for a single scope and hands out access tokens. Every method goes
 * through loadLibrary first, which configures the library with that scope before anything else is
 * called.
 */
import type { OpenGoogleAccount } from './googleAccount.types';

export const openGoogleAccount: OpenGoogleAccount = (scope) => {
  /** Loaded late, as it fails in builds that come without its Android part. */
  async function loadLibrary() {
    const { GoogleSignin } = await import('@react-native-google-signin/google-signin');
    GoogleSignin.configure({ scopes: [scope] });
    return GoogleSignin;
  }

  return {
    async findObstacle() {
      const google = await loadLibrary();
      // A rejected check counts as missing services. A library that fails to load still rejects.
      const isThere = await google
        .hasPlayServices({ showPlayServicesUpdateDialog: false })
        .catch(() => false);
      return isThere ? null : 'Google Play Services is unavailable on this device';
    },
    async signIn() {
      const google = await loadLibrary();
      await google.hasPlayServices({ showPlayServicesUpdateDialog: true });
      // Otherwise Google takes the last account without asking.
      await google.signOut();
      const { data } = await google.signIn();
      if (!data) return 'sign-in refused';
      // People can sign in and yet withhold the scope, so it is asked for once more before giving
      // up.
      if (!data.scopes.includes(scope)) {
        const extended = await google.addScopes({ scopes: [scope] });
        if (!extended?.data?.scopes.includes(scope)) return 'scope refused';
      }
      return google.getTokens();
    },
    async renew() {
      const google = await loadLibrary();
      const { data } = await google.signInSilently();
      // Null, without asking for tokens, when nobody has signed in before.
      return data && (await google.getTokens()).accessToken;
    },
    async signOut() {
      await (await loadLibrary()).signOut();
    },
  };
};
