import { loadLocalRelationshipStates } from '@/areas/people/relationships/localStates';
import {
  clearLocalTerminationCutoff,
  getLocalTerminationCutoffs,
  rowTimeMs,
} from '@/areas/people/relationships/terminationCutoffs';
import { counterpartOf, isGroup, type ListedConversation } from '../records';

/** Leaves out conversations whose relationship has ended, unless they have newer activity. */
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

/** Conversations stay visible if it was the other person who ended the relationship. */
export async function repairCounterpartTerminationCutoffs(owner: string): Promise<void> {
  const states = await loadLocalRelationshipStates(owner).catch(() => []);
  for (const { contactOvUserId, state } of states) {
    if (String(state).toLowerCase() !== 'terminated') continue;
    // If this fails, the conversation just stays hidden.
    await clearLocalTerminationCutoff(owner, contactOvUserId).catch(() => {});
  }
}
