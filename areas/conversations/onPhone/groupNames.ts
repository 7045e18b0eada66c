import { denormalizeConversation } from '@/areas/messages/repositories/conversationRecords';
import { isGroup, type ListedConversation, messagesKeyOf } from '../records';
import { listCache } from './listCache';
import { withLocalPreview } from './localPreviews';

/** A group that only this phone knows, such as one that the person has left. */
export const localGroup = (id: string, name: string): ListedConversation => ({
  ...denormalizeConversation({ id, type: 'group', title: name }),
  isGroup: true,
  isLocal: true,
});

/** What the groups in a person's list are called, by the key of their messages, which don't say it. */
export async function groupNamesOf(owner: string): Promise<Map<string, string>> {
  const groups = (await listCache.load(owner)).filter(isGroup);
  return new Map(groups.map((group) => [messagesKeyOf(group), group.groupName]));
}

/** Lists groups whose messages a backup has brought back. Those that are listed keep their names. */
export async function listRestoredGroups(
  owner: string,
  names: ReadonlyMap<string, string>,
): Promise<void> {
  const restored = await Promise.all(
    [...names].map(([id, name]) => withLocalPreview(owner, localGroup(id, name))),
  );
  await listCache.change(owner, (records) => {
    const listed = new Set(records.map(messagesKeyOf));
    return [...records, ...restored.filter((record) => !listed.has(messagesKeyOf(record)))];
  });
}
