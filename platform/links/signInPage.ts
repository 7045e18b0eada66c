/*
 * Signs a person in through `expo-auth-session`. The request makes its own verifier, which is
 * returned with the page's code and the exact redirect address that was sent.
 */
import type { OpenSignInPage } from './signInPage.types';

export const openSignInPage: OpenSignInPage = async ({ page, clientId, scopes, link }) => {
  const { AuthRequest, makeRedirectUri, Prompt } = await import('expo-auth-session');
  // In a browser, `public/signed-in.html` hands the answer to the app's window.
  const redirectUri = makeRedirectUri({ native: link, path: 'signed-in.html' });
  const prompt = Prompt.SelectAccount;
  const request = new AuthRequest({ clientId, scopes, redirectUri, prompt });
  const answer = await request.promptAsync({ authorizationEndpoint: page });
  if (answer.type === 'cancel' || answer.type === 'dismiss') return 'cancelled';
  // Refusing on the page comes back as an error but counts as cancelling. Other errors end as
  // 'failed'.
  if (answer.type === 'error' && answer.params.error === 'access_denied') return 'cancelled';
  const { codeVerifier: verifier } = request;
  const code = answer.type === 'success' && answer.params.code;
  return code && verifier ? { code, verifier, returnAddress: redirectUri } : 'failed';
};
