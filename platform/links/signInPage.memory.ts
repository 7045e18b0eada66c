/*
 * Signs in for unit tests without showing a page. It posts the answer held in `signInAs` to the
 * page's address and reads the code from the redirect that comes back. The code is returned with
 * the verifier whose SHA-256 hash went out as the challenge.
 */
import { createHash, randomBytes } from 'node:crypto';

import type { OpenSignInPage } from './signInPage.types';

/** Who signs in on a unit test's phone. Null cancels. */
export const signInAs: { email: string | null } = { email: null };

export const openSignInPage: OpenSignInPage = async ({ page, link }) => {
  const verifier = randomBytes(32).toString('base64url');
  const query = new URLSearchParams({
    redirect_uri: link,
    code_challenge: createHash('sha256').update(verifier).digest('base64url'),
  });
  const { email } = signInAs;
  const response = await fetch(`${page}?${query}`, {
    method: 'POST',
    body: new URLSearchParams({ answer: email ? 'allow' : 'cancel', email: email ?? '' }),
    redirect: 'manual',
  });
  // The redirect isn't followed, since the code is already in its address.
  const code = new URL(response.headers.get('location') ?? '').searchParams.get('code');
  return code ? { code, verifier, returnAddress: link } : 'cancelled';
};
