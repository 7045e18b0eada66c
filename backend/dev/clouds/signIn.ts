/*
 * Plays the sign-in of a cloud: a page asks the person, the answer leads back to the app with a
 * code, and the app trades the code for tokens. Nothing is stored between these steps, since the
 * sealed code and tokens carry the cloud, the e-mail address, their use and their end. Later the
 * refresh token gets new tokens without the page.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Hono } from 'hono';

import { Refusal } from '../../areas/area';
import type { Vault } from '../../hosted/vault';
import { isOnThisMachine } from '../thisMachine';
import { type CloudName, issueToken, readToken } from './accounts';

/**
 * Read once at the start, so a changed page shows only after a restart.
 */
const page = readFileSync(join(__dirname, 'signIn.html'), 'utf8');

const labels: Record<CloudName, string> = { google: 'Google', microsoft: 'Microsoft' };

const minute = 60_000;
const hour = 60 * minute;
const year = 365 * 24 * hour;

/**
 * PKCE's `S256` method: the app first sends this hash, and later the verifier it was made from.
 */
const challengeOf = (verifier: string) => createHash('sha256').update(verifier).digest('base64url');

/** A person is only led back to the app: on a phone, or on this machine. */
const isOfApp = (address: string) =>
  /^orvanta(staging)?:/.test(address) || isOnThisMachine(address);

/** Lets people sign in, as OAuth 2.0 with PKCE has it. Any e-mail address has an account. */
export function signInRoutes(vault: Vault, cloud: CloudName): Hono {
  const router = new Hono();

  router.get('/authorize', (context) => {
    // Keeps other websites from showing this page in a frame, where a person could press its
    // button unknowingly.
    context.header('content-security-policy', "frame-ancestors 'none'");
    return context.html(page.replaceAll('{cloud}', labels[cloud]));
  });

  // The page sends the request's parameters back, with the person's answer.
  router.post('/authorize', async (context) => {
    const { email, answer } = await context.req.parseBody();
    const { redirect_uri = '', state = '', code_challenge: challenge } = context.req.query();
    // Checked before the redirect is built, so a refusal is answered here and doesn't lead to the
    // given address.
    if (!isOfApp(redirect_uri) || !challenge) {
      throw new Refusal(400, 'invalid_request', 'This app can’t sign in here.');
    }
    const back = new URL(redirect_uri);
    // The app gets its `state` back unchanged, whether the person allows or declines, and can
    // match the answer to its request.
    back.searchParams.set('state', state);
    if (answer === 'allow') {
      const code = issueToken(vault, {
        cloud,
        email: String(email).trim().toLowerCase(),
        use: 'code',
        validUntil: Date.now() + minute,
        challenge,
      });
      back.searchParams.set('code', code);
    } else back.searchParams.set('error', 'access_denied');
    // With 303 the browser follows by GET and doesn't post the form again.
    return context.redirect(back.href, 303);
  });

  router.post('/token', async (context) => {
    const { code, code_verifier, refresh_token } = await context.req.parseBody();
    const { email, challenge } = code
      ? readToken(vault, String(code), cloud, 'code')
      : readToken(vault, String(refresh_token), cloud, 'refresh');
    // Only codes carry a challenge. Refresh tokens are issued without one, so they skip this
    // check.
    if (challenge && challenge !== challengeOf(String(code_verifier))) {
      throw new Refusal(400, 'invalid_grant', 'Another app has asked for this code.');
    }
    // Each exchange issues both tokens anew, so the year of the refresh token starts again.
    const issue = (use: 'access' | 'refresh', lifetime: number) =>
      issueToken(vault, { cloud, email, use, validUntil: Date.now() + lifetime });
    return context.json({
      token_type: 'Bearer',
      access_token: issue('access', hour),
      refresh_token: issue('refresh', year),
    });
  });

  return router;
}
