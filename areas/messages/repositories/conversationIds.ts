import { keyedQueue, withDeadline } from '@/base/async';
import { isUuid } from '@/base/fields';
import { supabase } from '@/server/client';
import { convId, type DirectConversationKey, directPairOf } from '../directConversationKey';

/** Row ids by reference. They never change. */
const knownIds = new Map<string, string>();
const enqueue = keyedQueue();

/** Limits how long a lost request holds up those behind it. */
const lookUpDeadline = 15_000;

/**
 * The row id of a conversation, by that id or by the key of a direct one, which is created if it
 * doesn't exist yet.
 */
export async function resolveMessageConversationId(
  reference: string,
  creatorId = '',
): Promise<string> {
  const wanted = String(reference ?? '').trim();
  if (!wanted) throw new Error('Conversation id is required');
  // An opening chat asks several times at once: the first request serves all.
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
    (isUuid(wanted) && (await findId('id', wanted))) || (await findId('conversation_key', wanted));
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

/** For direct conversations with a key in an older format. */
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
  // No row is returned if the other phone has just created it.
  const id = data?.id ?? (await findId('conversation_key', key));
  if (!id) throw new Error('Failed to create conversation');
  return id;
}
