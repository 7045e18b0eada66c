import { loadLocalRelationshipStates } from '@/areas/people/relationships/localStates';
import {
  clearLocalTerminationCutoff,
  getLocalTerminationCutoffs,
  rowTimeMs,
} from '@/areas/people/relationships/terminationCutoffs';
import { counterpartOf, isGroup, type ListedConversation } from '../records';

/** Leaves out what ended with a relationship. Newer activity brings a conversation back. */
export async function filterTerminatedConversationRows(
  owner: string,
  records: ListedConversation[],
): Promise<ListedConversation[]> {
  const cutoffs = await getLocalTerminationCutoffs(owner);
  if (!cutoffs.size) return records;
  const kept = records.filter((record) => {
    const cutoff = isGroup(record) ? undefined : cutoffs.get(counterpartOf(owner, record));
    const { lastTs: ts, updated_at, created_at } = record;
    return cutoff === undefined || rowTimeMs({ ts, created_at: updated_at ?? created_at }) > cutoff;
  });
  return kept.length === records.length ? records : kept;
}

/** A relationship that the other side has ended hides nothing here. */
export async function repairCounterpartTerminationCutoffs(owner: string): Promise<void> {
  const states = await loadLocalRelationshipStates(owner).catch(() => []);
  for (const { contactOvUserId, state } of states) {
    if (String(state).toLowerCase() !== 'terminated') continue;
    // One that stays only hides what was hidden before.
    await clearLocalTerminationCutoff(owner, contactOvUserId).catch(() => {});
  }
}
