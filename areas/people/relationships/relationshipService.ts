/*
 * Asks the server what a relationship allows and sends it the changes that the signed-in person
 * makes. Missing identities are caught before a request goes out: questions then get an ordinary
 * "nothing known" result, while commands reject. Questions also turn a refusal into such a result
 * but pass on other failures, so that callers can tell a "no" from no answer.
 */
import type { ReplyOf, RequestOf } from '@/contract/api';
import {
  block,
  type Capability,
  disconnect,
  type Policy,
  policy,
  relationshipPolicy,
  requestResync,
  returnedStatus,
  terminate,
  unblock,
} from '@/contract/relationships';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';

/** What the relationship between the signed-in person and another one allows. */
export interface RelationshipPolicy extends Policy {
  /** False if the server gave no policy. */
  ok: boolean;
  /**
   * Empty if ok is true; otherwise the message of the refusal, or why no request was made.
   */
  error: string;
}

/**
 * Verifying an empty object fills in the contract's defaults, in which nothing such as allowed or
 * canMessage is granted. Callers can therefore read the fields without looking at ok first.
 */
const noPolicy = (error: string): RelationshipPolicy => ({
  ...policy.verify({}),
  ok: false,
  error,
});

/** Resolves with `ok: false` when the server refuses; rejects without an answer. */
export async function getRelationshipPolicy(
  counterpart: string,
  capability: Capability = 'interaction',
): Promise<RelationshipPolicy> {
  const counterpartUserId = counterpart.trim();
  // Answers without a request; an id of spaces only is '' after the trim and ends here, too.
  if (!sessionToken() || !useAppStore.getState().user?.ovUserId?.trim() || !counterpartUserId) {
    return noPolicy('relationship_policy_identity_unavailable');
  }
  const question = { counterpartUserId, capability };
  try {
    const failure = 'relationship_policy_unavailable';
    return { ...(await ask(relationshipPolicy, question, { failure })), ok: true, error: '' };
  } catch (error) {
    // The server did answer, so this is a result; a timeout or an unreadable reply goes on to the
    // caller as an error.
    if (error instanceof ServerRefusal) return noPolicy(error.message);
    throw error;
  }
}

function requireCounterpart(counterpart: string) {
  const counterpartUserId = counterpart.trim();
  if (!sessionToken() || !counterpartUserId) throw new Error('Relationship identity unavailable');
  return { counterpartUserId };
}

/** Also succeeds if the answer was lost but the relationship is disconnected. */
export async function disconnectRelationship(counterpart: string): Promise<void> {
  const body = requireCounterpart(counterpart);
  try {
    await ask(disconnect, body, { failure: 'Unable to disconnect relationship' });
  } catch (error) {
    // Asks a second time only if the first check doesn't confirm it: "active" and then
    // "disconnected" counts as success, "active" twice rethrows the first error.
    const isConfirmed = (await isDisconnected(counterpart)) || (await isDisconnected(counterpart));
    if (!isConfirmed) throw error;
  }
}

async function isDisconnected(counterpart: string): Promise<boolean> {
  // Without an answer the caller shows the first error.
  const policy = await getRelationshipPolicy(counterpart).catch(() => null);
  return policy?.ok === true && policy.relationshipState === 'disconnected';
}

/**
 * Being async turns the throw of requireCounterpart into a rejection, so callers handle one kind
 * of failure.
 */
export const terminateRelationship = async (counterpart: string) =>
  ask(terminate, requireCounterpart(counterpart), { failure: 'Unable to terminate relationship' });

export const blockRelationship = async (counterpart: string, durationMinutes: number) =>
  ask(
    block,
    { ...requireCounterpart(counterpart), durationMinutes },
    { failure: 'Unable to block relationship' },
  );

export const unblockRelationship = async (counterpart: string) =>
  ask(unblock, requireCounterpart(counterpart), { failure: 'Unable to unblock relationship' });

const unresolved: ReplyOf<typeof returnedStatus> = { status: 'unresolved' };

/** Whether the owner of a deleted account has a new one. A refusal means that there is none. */
export async function getReturnedIdentityStatus(historicalUserId: string, phone: string) {
  // The server needs both the old id and the phone number; findSuccessor passes '' when it knows
  // no number.
  if (!sessionToken() || !historicalUserId || !phone) return unresolved;
  return ask(returnedStatus, { historicalUserId, phone }).catch((error) => {
    if (error instanceof ServerRefusal) return unresolved;
    throw error;
  });
}

export async function sendResyncRequest(request: RequestOf<typeof requestResync>): Promise<void> {
  // Must reject and not return quietly: requestResync stores "resync_requested" as soon as this
  // resolves.
  if (!sessionToken()) throw new Error('Relationship identity unavailable');
  await ask(requestResync, request, { failure: 'Unable to send Re-Sync request' });
}
