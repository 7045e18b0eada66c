/*
 * Links a session to a key of the device and later trades it for a new session with signed
 * requests. Enrolment saves a credential that names its session by hash; a renewal needs that
 * credential, sends its renewal token and saves the replacement before returning the new session.
 * A request is saved as pending before it is sent, and its result is saved as a handoff, so an
 * interruption on either side can be made good. Null means that there was nothing to renew here,
 * while a failed attempt throws.
 */
import { sha256Hex } from '@/base/bytes/digest';
import { toHex } from '@/base/bytes/hex';
import { isUuid } from '@/base/fields';
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import type { ApiPath } from '@/contract/api';
import {
  enrollPhoneKey,
  enrolmentLabel,
  renewalLabel,
  renewPhoneSession,
} from '@/contract/sessionRenewal';
import { OrvantaIamKey } from '@/platform/security/iamKey';
import { randomBytes, randomUuid } from '@/platform/security/random';
import { ask } from '@/server/ask';
import { serverNow } from '@/server/clock';
import { ServerRefusal } from '@/server/requestErrors';
import {
  type IamCredential,
  isHex64,
  loadIamCredential,
  openIamScope,
  saveIamCredential,
} from './iamCredential';
import type { IamStatus } from './startupSession';

/** Milliseconds; the server may have dropped an older request. */
const pendingLifetime = 110_000;

/** Null in builds that can't renew their session: production, and those without device keys. */
const deviceKey = IS_ORVANTA_PRODUCTION ? null : OrvantaIamKey;

export interface RenewedSession {
  ast: string;
  expiresAt: string;
}

/** "due" and "expired" may start a renewal; the others only finish an interrupted one. */
export type RenewalReason = 'resume' | 'due' | 'expired' | 'revoked';

const newNonce = () => toHex(randomBytes(32));

interface RunningRenewal {
  owner: string;
  sessionToken: string;
  result: Promise<RenewedSession | null>;
}

let running: RunningRenewal | null = null;

/** One renewal at a time. Calls for the same session share it; others get null. */
export async function renewIamDevice(
  owner: string,
  sessionToken: string,
  reason: RenewalReason,
): Promise<RenewedSession | null> {
  if (!running) {
    // The cleanup runs after a failure too, so the next call can try again. It can't run before
    // `running` is assigned below, because promise callbacks wait for the current code to finish.
    const result = renew(owner, sessionToken, reason).finally(() => {
      running = null;
    });
    running = { owner, sessionToken, result };
  }
  // The reason isn't compared: a "due" call that joins a running "resume" gets that one's result,
  // even if it is null.
  const isSame = running.owner === owner && running.sessionToken === sessionToken;
  return isSame ? running.result : null;
}

async function renew(
  owner: string,
  sessionToken: string,
  reason: RenewalReason,
): Promise<RenewedSession | null> {
  if (!deviceKey || !isHex64(sessionToken)) return null;
  const scope = await openIamScope(owner);
  const previousAstHash = sha256Hex(sessionToken);
  const credential = await loadIamCredential(scope);
  if (!credential) return null;
  // This must come before the hash check below: after a renewal `astHash` belongs to the new
  // session, so the old token would be turned away there.
  const handedOff = handoffFor(credential, previousAstHash);
  if (handedOff) return handedOff;
  if (credential.astHash !== previousAstHash) return null;

  const mayBegin = reason === 'due' || reason === 'expired';
  if (!credential.pending && !mayBegin) return null;
  // A pending request keeps its id and its start time, so repeating it doesn't extend its life:
  // one begun at 0 s can be repeated at 100 s but not at 110 s.
  const pending = credential.pending ?? { requestId: randomUuid(), startedAt: Date.now() };
  if (!isFresh(pending)) {
    throw new Error('Interrupted session renewal requires secure verification.');
  }
  // Saved before it is sent, so that a restart repeats the same request.
  await saveIamCredential(scope, { ...credential, pending });

  const { owner: account, device, credentialId, renewalToken } = credential;
  const { requestId } = pending;
  // The nonce and timestamp are new for each attempt, even when the request id is repeated.
  const nonce = newNonce();
  const timestamp = serverNow();
  const signed = [renewalLabel, credentialId, sha256Hex(renewalToken), requestId, nonce, timestamp];
  const signature = await deviceKey.sign(scope.hash, signed.join(':'));
  const request = { credentialId, renewalToken, requestId, nonce, timestamp, signature };
  const reply = await post(renewPhoneSession, request);

  const { renewalToken: nextToken, ast, expiresAt } = reply;
  // Written as a negation so that an unreadable date is refused as well: it parses to NaN, and NaN
  // is greater than nothing.
  if (reply.credentialId !== credentialId || !(Date.parse(expiresAt) > serverNow())) {
    throw new Error('Invalid renewal response.');
  }
  // Building the credential anew drops `pending`. Saving comes before returning, so if the account
  // never stores the new session, the next call with the old token finds it in the handoff.
  await saveIamCredential(scope, {
    owner: account,
    device,
    credentialId,
    renewalToken: nextToken,
    astHash: sha256Hex(ast),
    handoff: { previousAstHash, ast, expiresAt },
  });
  return { ast, expiresAt };
}

/** The result of an earlier renewal that the account hasn't used yet. */
function handoffFor(
  { handoff, astHash }: IamCredential,
  previousAstHash: string,
): RenewedSession | null {
  if (handoff?.previousAstHash !== previousAstHash || !isHex64(handoff.ast)) return null;
  const { ast, expiresAt } = handoff;
  // The handoff counts only while its session is the one that the credential now renews.
  return sha256Hex(ast) === astHash ? { ast, expiresAt } : null;
}

function isFresh({ requestId, startedAt }: NonNullable<IamCredential['pending']>): boolean {
  // A negative age means that the phone's clock was set back; the request's real age is then
  // unknown, so it isn't fresh.
  const age = Date.now() - startedAt;
  return isUuid(requestId) && age >= 0 && age < pendingLifetime;
}

/**
 * Kept in memory only: each session is tried once until the app restarts, even if the attempt
 * fails.
 */
const triedSessions = new Set<string>();

/** Links the session to a key of this device, which can renew it later. */
export async function enrollIamDevice(
  owner: string,
  sessionToken: string,
  { renewalEnabled, sessionId }: IamStatus,
): Promise<void> {
  if (!deviceKey || !renewalEnabled || !isUuid(sessionId)) return;
  if (!isHex64(sessionToken)) return;
  const scope = await openIamScope(owner);
  const astHash = sha256Hex(sessionToken);
  const known = await loadIamCredential(scope);
  // After a new sign-in, the credential of the former session renews nothing.
  const isKnown = [known?.astHash, known?.handoff?.previousAstHash].includes(astHash);
  // The handoff's former session counts as known too. Enrolling it again would overwrite the
  // credential and lose the new session before the account has stored it.
  if (isKnown || triedSessions.has(astHash)) return;
  triedSessions.add(astHash);

  const nonce = newNonce();
  // Comes before signing, since the key may only be created here.
  const publicKey = await deviceKey.getOrCreatePublicKey(scope.hash);
  const signature = await deviceKey.sign(scope.hash, [enrolmentLabel, sessionId, nonce].join(':'));
  const request = { publicKey, nonce, signature };
  const { credentialId, renewalToken } = await post(enrollPhoneKey, request, sessionToken);
  const { owner: account, device } = scope;
  await saveIamCredential(scope, { owner: account, device, credentialId, renewalToken, astHash });
}

const post = <Request extends object, Reply>(
  path: ApiPath<Request, Reply>,
  request: Request,
  token?: string,
): Promise<Reply> =>
  ask<Request, Reply>(path, request, { token }).catch((error) => {
    // Failures that aren't a server's refusal, such as a lost connection, pass unchanged. A
    // refusal with 503 asks to try again, one with 403 asks for recovery.
    if (!(error instanceof ServerRefusal)) throw error;
    throw new Error(
      error.status >= 500
        ? 'Session renewal service temporarily unavailable. Try again.'
        : 'Device renewal requires secure recovery.',
    );
  });
