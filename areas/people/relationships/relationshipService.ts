import { type Fields, fieldsOf } from '@/base/fields';
import type { RequestOf } from '@/contract/api';
import {
  block,
  type Capability,
  disconnect,
  relationshipPolicy,
  requestResync,
  returnedStatus,
  terminate,
  unblock,
} from '@/contract/relationships';
import { ask, ServerRefusal } from '@/server/ask';
import { sessionToken } from '@/server/headers';
import { useAppStore } from '@/store/appStore';

/** What the relationship between the signed-in person and another one allows. */
export interface RelationshipPolicy {
  /** False if the server gave no policy. */
  ok: boolean;
  allowed: boolean;
  canMessage: boolean;
  canAudioCall: boolean;
  canVideoCall: boolean;
  reason: string;
  /** "active", "disconnected", "terminated" or "counterpart_deleted"; "" without one. */
  relationshipState: string;
  relationshipId: string;
  relationshipEndedAt: string;
  error: string;
}

interface ReturnedIdentity {
  status: 'already_reconnected' | 'returned_unlinked' | 'unresolved';
  currentUser: { ovUserId: string; name: string; phone: string; avatar: string };
  currentRelationshipId: string;
}

const policyDeadline = 12_000;

const text = (value: unknown): string => String(value || '').trim();

function policyOf(reply: Fields): RelationshipPolicy {
  return {
    ok: reply.ok === true,
    allowed: reply.allowed === true,
    canMessage: reply.canMessage === true,
    canAudioCall: reply.canAudioCall === true,
    canVideoCall: reply.canVideoCall === true,
    reason: text(reply.reason),
    relationshipState: text(reply.relationshipState).toLowerCase(),
    relationshipId: text(reply.relationshipId),
    relationshipEndedAt: text(reply.relationshipEndedAt),
    error: text(reply.error),
  };
}

/** Resolves with `ok: false` when the server refuses; rejects without an answer. */
export async function getRelationshipPolicy(
  counterpart: string,
  capability: Capability = 'interaction',
): Promise<RelationshipPolicy> {
  const counterpartUserId = text(counterpart);
  if (!sessionToken() || !text(useAppStore.getState().user?.ovUserId) || !counterpartUserId) {
    return policyOf({ error: 'relationship_policy_identity_unavailable' });
  }
  const question = { counterpartUserId, capability };
  const options = { failure: 'relationship_policy_unavailable', deadline: policyDeadline };
  try {
    return policyOf({ ok: true, ...(await ask(relationshipPolicy, question, options)) });
  } catch (error) {
    if (error instanceof ServerRefusal) return policyOf({ error: error.message });
    throw error;
  }
}

function requireCounterpart(counterpart: string) {
  const counterpartUserId = text(counterpart);
  if (!sessionToken() || !counterpartUserId) throw new Error('Relationship identity unavailable');
  return { counterpartUserId };
}

/** Also succeeds if the answer was lost but the relationship is disconnected. */
export async function disconnectRelationship(counterpart: string): Promise<void> {
  const body = requireCounterpart(counterpart);
  try {
    await ask(disconnect, body, { failure: 'Unable to disconnect relationship' });
  } catch (error) {
    const isConfirmed = (await isDisconnected(counterpart)) || (await isDisconnected(counterpart));
    if (!isConfirmed) throw error;
  }
}

async function isDisconnected(counterpart: string): Promise<boolean> {
  // Without an answer the caller shows the first error.
  const policy = await getRelationshipPolicy(counterpart).catch(() => null);
  return policy?.ok === true && policy.relationshipState === 'disconnected';
}

export async function terminateRelationship(
  counterpart: string,
): Promise<{ relationshipId: string }> {
  const body = requireCounterpart(counterpart);
  const failure = 'Unable to terminate relationship';
  const reply = await ask(terminate, body, { failure });
  return { relationshipId: text(reply.relationshipId) };
}

export async function blockRelationship(
  counterpart: string,
  durationMinutes: number,
): Promise<{ blockedUntil: string; blockId: string }> {
  const body = { ...requireCounterpart(counterpart), durationMinutes };
  const reply = await ask(block, body, { failure: 'Unable to block relationship' });
  return { blockedUntil: text(reply.blockedUntil), blockId: text(reply.blockId) };
}

export async function unblockRelationship(counterpart: string): Promise<void> {
  const failure = 'Unable to unblock relationship';
  await ask(unblock, requireCounterpart(counterpart), { failure });
}

/** Whether the owner of a deleted account has a new one. */
export async function getReturnedIdentityStatus(
  historicalUserId: string,
  phone: string,
): Promise<ReturnedIdentity> {
  if (!sessionToken() || !historicalUserId || !phone) return returnedIdentityOf({});
  const reply = await ask(returnedStatus, { historicalUserId, phone }).catch(orNothing);
  return returnedIdentityOf({ ...reply });
}

/** For requests where a refusal means that there is no result. */
function orNothing(error: unknown): null {
  if (error instanceof ServerRefusal) return null;
  throw error;
}

function returnedIdentityOf(reply: Fields): ReturnedIdentity {
  const { ovUserId, name, phone, avatar } = fieldsOf(reply.currentUser);
  const { status } = reply;
  return {
    status:
      status === 'already_reconnected' || status === 'returned_unlinked' ? status : 'unresolved',
    currentUser: {
      ovUserId: text(ovUserId),
      name: text(name),
      phone: text(phone),
      avatar: text(avatar),
    },
    currentRelationshipId: text(reply.currentRelationshipId),
  };
}

export async function sendResyncRequest(request: RequestOf<typeof requestResync>): Promise<void> {
  if (!sessionToken()) throw new Error('Relationship identity unavailable');
  await ask(requestResync, request, { failure: 'Unable to send Re-Sync request' });
}
