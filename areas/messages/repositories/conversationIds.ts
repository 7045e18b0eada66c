import { keyedQueue, withDeadline } from '@/base/async';
import { isCanonicalUserId } from '@/server/access';
import { supabase } from '@/server/client';
import { convId, type DirectConversationKey, directPairOf } from '../directConversationKey';

/** Row ids by the references that led to them. A conversation keeps its id, whoever asks. */
const knownIds = new Map<string, string>();
const enqueue = keyedQueue();

/** A request that gets no answer must not hold up those that wait behind it. */
const lookUpDeadline = 15_000;

/**
 * The row id of a conversation, from that id or from the key of a direct conversation. A direct
 * conversation that doesn't exist yet is created.
 */
export async function resolveMessageConversationId(
  reference: string,
  creatorId = '',
): Promise<string> {
  const wanted = String(reference ?? '').trim();
  if (!wanted) throw new Error('Conversation id is required');
  // Several parts of the app ask at once when a chat opens: the first one finds it for all.
  return enqueue(wanted, async () => {
    const known = knownIds.get(wanted);
    if (known) return known;
    const id = await withDeadline(
      lookUp(wanted, creatorId),
      lookUpDeadline,
      'Looking for the conversation timed out',
    );
    knownIds.set(wanted, id);
    knownIds.set(id, id);
    return id;
  });
}

async function lookUp(wanted: string, creatorId: string): Promise<string> {
  const pair = directPairOf(wanted);
  if (pair) {
    const key = convId(...pair);
    const id = (await findId('conversation_key', key)) ?? (await findByMembers(pair));
    return id ?? create(key, creatorId);
  }
  const id =
    (isCanonicalUserId(wanted) && (await findId('id', wanted))) ||
    (await findId('conversation_key', wanted));
  if (!id) throw new Error('This conversation could not be found.');
  return id;
}

async function findId(column: string, value: string): Promise<string | null> {
  const { data, error } = await supabase
    .from('ov_conversations')
    .select('id')
    .eq(column, value)
    .maybeSingle();
  if (error) throw error;
  return data?.id ?? null;
}

/** Finds a direct conversation that was stored under a key of another form. */
async function findByMembers(pair: [string, string]): Promise<string | null> {
  const { data, error } = await supabase
    .from('ov_conversation_members')
    .select('conversation_id, user_id, ov_conversations!inner(type)')
    .in('user_id', pair)
    .eq('ov_conversations.type', 'direct');
  if (error) throw error;
  const [one, other] = pair.map(
    (userId) =>
      new Set(data.filter((row) => row.user_id === userId).map((row) => row.conversation_id)),
  );
  const shared = [...(one ?? [])].filter((id) => other?.has(id));
  if (shared.length > 1) {
    throw new Error('Duplicate direct conversations already exist for canonical participant pair');
  }
  return shared[0] ?? null;
}

async function create(key: DirectConversationKey, creatorId: string): Promise<string> {
  const row = {
    conversation_key: key,
    type: 'direct',
    created_by_user_id: creatorId || null,
    last_message: '',
    updated_at: new Date().toISOString(),
  };
  const { data, error } = await supabase
    .from('ov_conversations')
    .upsert(row, { onConflict: 'conversation_key', ignoreDuplicates: true })
    .select('id')
    .maybeSingle();
  if (error) throw error;
  // Nothing comes back where the other phone was quicker.
  const id = data?.id ?? (await findId('conversation_key', key));
  if (!id) throw new Error('Failed to create conversation');
  return id;
}
