import { type Fields, fieldsOf } from '@/base/fields';
import { askAsUser } from '@/server/askApi';
import { sessionToken } from '@/server/headers';
import { useAppStore } from '@/store/appStore';

export type Capability = 'interaction' | 'message' | 'audio_call' | 'video_call' | 'presence';

/** What the signed-in person may do with another one now. */
export interface RelationshipPolicy {
  /** Whether the service has answered at all. */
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

interface ResyncRequest {
  historicalUserId: string;
  currentUserId: string;
  phone: string;
  note?: string;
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

/** A refusal comes back as a policy that isn't `ok`; without any answer it rejects. */
export async function getRelationshipPolicy(
  counterpart: string,
  capability: Capability = 'interaction',
): Promise<RelationshipPolicy> {
  const counterpartUserId = text(counterpart);
  if (!sessionToken() || !text(useAppStore.getState().user?.ovUserId) || !counterpartUserId) {
    return policyOf({ error: 'relationship_policy_identity_unavailable' });
  }
  const { isOk, fields } = await askAsUser('/push/relationship/policy', {
    body: { counterpartUserId, capability },
    deadline: policyDeadline,
  });
  if (isOk) return policyOf(fields);
  return policyOf({ error: fields.error || 'relationship_policy_unavailable' });
}

async function act(path: string, body: object, fallback: string): Promise<Fields> {
  const { isOk, fields } = await askAsUser(`/push/relationship/${path}`, { body });
  if (!isOk) throw new Error(text(fields.error) || fallback);
  return fields;
}

function requireCounterpart(counterpart: string) {
  const counterpartUserId = text(counterpart);
  if (!sessionToken() || !counterpartUserId) throw new Error('Relationship identity unavailable');
  return { counterpartUserId };
}

/** Succeeds also where the answer got lost but the relationship turns out to be disconnected. */
export async function disconnectRelationship(counterpart: string): Promise<void> {
  const body = requireCounterpart(counterpart);
  try {
    await act('disconnect', body, 'Unable to disconnect relationship');
  } catch (error) {
    const isConfirmed = (await isDisconnected(counterpart)) || (await isDisconnected(counterpart));
    if (!isConfirmed) throw error;
  }
}

async function isDisconnected(counterpart: string): Promise<boolean> {
  // Without an answer the action stays unconfirmed, and its own error is shown.
  const policy = await getRelationshipPolicy(counterpart).catch(() => null);
  return policy?.ok === true && policy.relationshipState === 'disconnected';
}

export async function terminateRelationship(
  counterpart: string,
): Promise<{ relationshipId: string }> {
  const body = requireCounterpart(counterpart);
  const reply = await act('terminate', body, 'Unable to terminate relationship');
  return { relationshipId: text(reply.relationshipId) };
}

export async function blockRelationship(
  counterpart: string,
  durationMinutes: number,
): Promise<{ blockedUntil: string; blockId: string }> {
  const body = { ...requireCounterpart(counterpart), durationMinutes };
  const reply = await act('block', body, 'Unable to block relationship');
  return { blockedUntil: text(reply.blockedUntil), blockId: text(reply.blockId) };
}

export async function unblockRelationship(counterpart: string): Promise<void> {
  await act('unblock', requireCounterpart(counterpart), 'Unable to unblock relationship');
}

/** Whether someone with a deleted account is back under a new one. */
export async function getReturnedIdentityStatus(
  historicalUserId: string,
  phone: string,
): Promise<ReturnedIdentity> {
  if (!sessionToken() || !historicalUserId || !phone) return returnedIdentityOf({});
  const { fields } = await askAsUser('/push/relationship/returned-status', {
    body: { historicalUserId, phone },
  });
  return returnedIdentityOf(fields.ok === true ? fields : {});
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

export async function sendResyncRequest(request: ResyncRequest): Promise<void> {
  if (!sessionToken()) throw new Error('Relationship identity unavailable');
  await act('resync-request', request, 'Unable to send Re-Sync request');
}
