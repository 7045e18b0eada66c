/*
 * Gets access tokens for a cloud from a sign-in on the provider's page. A new sign-in trades the
 * code from that page for tokens, and a renewal trades the stored refresh token; both go through
 * askForTokens, which stores any refresh token in the reply. The access token is only handed back
 * to the caller.
 */
import { withSignal } from '@/base/async';
import { fieldsOf, textOf } from '@/base/fields';
import type { StoredKey } from '@/base/storage/storedKey';
import type { SignInPage } from '@/config/clouds';
import { ORVANTA_LINK_SCHEME } from '@/navigation/linkScheme';
import { openSignInPage } from '@/platform/links/signInPage';
import { useAppStore } from '@/store/appStore';
import type { CloudSignIn } from './cloud';

interface PageSignIn {
  provider: string;
  /** What the access token is for: "Graph". */
  purpose: string;
  page: SignInPage;
  scopes: string[];
  /** The only token that stays on the phone, by person. */
  refreshToken: StoredKey<string>;
}

/** Signs people in on a page of the provider, so that the app never sees their password. */
export function pageSignIn({
  provider,
  purpose,
  page: { page, clientId, tokens },
  scopes,
  refreshToken,
}: PageSignIn): CloudSignIn {
  // Looked up anew for each use, because the person in the app can change while this object lives
  // on.
  const ownToken = () => refreshToken.of(useAppStore.getState().user?.ovUserId ?? '');

  /** Null if the provider refuses. */
  async function askForTokens(request: Record<string, string>): Promise<string | null> {
    // Somebody else may have signed in when the answer is here.
    const stored = ownToken();
    const body = new URLSearchParams({ client_id: clientId, ...request }).toString();
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    const { status, reply } = await withSignal(
      async (signal) => {
        const response = await fetch(tokens, { method: 'POST', headers, body, signal });
        // A body that isn't JSON must not hide the status, which decides what happens next.
        const json: unknown = await response.json().catch(() => null);
        return { status: response.status, reply: fieldsOf(json) };
      },
      30_000,
      `${provider} did not answer in time.`,
    );
    // Trouble at the provider is not a refusal. A 503 throws, while a 400 without a token ends as
    // null, after which openCloud turns to a new sign-in.
    if (status >= 500) throw new Error(`${provider} can’t be reached at the moment.`);
    // The provider may replace the refresh token at a renewal, so a new one is stored before
    // anything is returned. A reply without one leaves the stored one in place.
    const renewed = textOf(reply.refresh_token);
    if (renewed) await stored.set(renewed);
    return textOf(reply.access_token) || null;
  }

  return {
    async signIn() {
      const link = `${ORVANTA_LINK_SCHEME}://signed-in`;
      const answer = await openSignInPage({ page, clientId, scopes, link });
      if (answer === 'cancelled') {
        throw new Error(`${provider} backup authorization was cancelled`);
      }
      if (answer === 'failed') {
        throw new Error(`${provider} backup authorization did not complete`);
      }
      // The verifier shows that the code is redeemed by the app that asked for it, and the return
      // address must be the one used for the page.
      const accessToken = await askForTokens({
        grant_type: 'authorization_code',
        code: answer.code,
        code_verifier: answer.verifier,
        redirect_uri: answer.returnAddress,
      });
      if (accessToken) return accessToken;
      throw new Error(`${provider} did not return a ${purpose} access token`);
    },
    async renew() {
      const stored = await ownToken().get();
      // With nothing stored, no request is made and the falsy value goes back to the caller.
      return stored && askForTokens({ grant_type: 'refresh_token', refresh_token: stored });
    },
    // Once the refresh token is gone, renew finds nothing and the person has to sign in again.
    async signOut() {
      await ownToken()
        .remove()
        .catch((error) => {
          console.warn('[BackupCenter] the sign-in could not be removed', error);
        });
    },
  };
}
