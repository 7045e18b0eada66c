/*
 * Builds the conversation list from three sources read in parallel: the group listing, the
 * person's memberships with their conversations, and the chat settings. Memberships supply most
 * rows, and groups known only from the listing are fetched afterwards, so the listing must be
 * complete before that step. The rows are then sorted, filtered and merged with group details and
 * flags. A failed group listing only costs details, but an error in one of the other reads rejects
 * the whole list.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { groupProcedures } from '@/contract/groupProcedures';
import { supabase } from '@/server/client';
import { runProcedure } from '@/server/runProcedure';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';
import { directPairOf } from '../directConversationKey';
import {
  type Conversation,
  type ConversationMemberRow,
  type ConversationRow,
  denormalizeConversation,
} from './conversationRecords';

/**
 * Written in lower case because the status is lowered before the lookup. A membership without a
 * status isn't in here and counts as active.
 */
const endedMemberships = new Set(['removed', 'revoked', 'left', 'declined', 'blocked']);

/** The signed-in person's conversations, latest change first. */
export async function listUserConversations(userId: string): Promise<Conversation[]> {
  if (!userId) return [];
  // Memberships, flags and the check of direct chats all use this id; userId only decides whether
  // anything is read. If it is empty, only groups from the listing can remain.
  const ownId = useAppStore.getState().user?.ovUserId.trim() ?? '';
  const [groups, members, flags] = await Promise.all([
    listGroups(),
    listMemberships(ownId),
    listFlags(ownId),
  ]);
  // The embedded conversation can be null, and the steps below read its fields.
  const rows = members.map(({ conversation }) => conversation).filter(Boolean);
  const listedIds = new Set(rows.map((row) => row.id));
  // Only ids that the memberships didn't bring are fetched, so a group in both sources appears
  // once.
  rows.push(...(await readConversations([...groups.keys()].filter((id) => !listedIds.has(id)))));
  rows.sort((one, other) => Date.parse(other.updated_at) - Date.parse(one.updated_at));

  const memberOf = new Map(members.map((member) => [member.conversation_id, member]));
  // A direct chat stays only if its key is a valid pair that includes this person. The order of
  // the spreads matters: a settings row replaces both membership flags, even with false, and a
  // missing one changes nothing.
  return rows
    .filter((row) => row.type === 'group' || directPairOf(row.conversation_key)?.includes(ownId))
    .map((row) => ({
      ...denormalizeConversation(withGroup(row, groups.get(row.id)), memberOf.get(row.id)),
      // For groups from the membership; a direct chat's settings follow below.
      muted: memberOf.get(row.id)?.muted === true,
      archived: memberOf.get(row.id)?.archived === true,
      // Settings refer to the chat's key; older versions used its row id.
      ...(flags.get(row.id) ?? flags.get(row.conversation_key)),
    }));
}

/** For groups that the listing procedure returned without a membership row. */
async function readConversations(ids: string[]): Promise<ConversationRow[]> {
  if (!ids.length) return [];
  const { data, error } = await supabase.from('ov_conversations').select('*').in('id', ids);
  if (error) throw error;
  return data;
}

/**
 * Adds the listing's details to a copy of the row. An empty group name keeps the row's title, and
 * a count that is missing or not a number becomes 0.
 */
function withGroup(row: ConversationRow, group: Fields | undefined) {
  if (!group) return { ...row };
  return {
    ...row,
    title: String(group.group_name || row.title),
    groupName: group.group_name,
    groupType: group.group_type || row.type,
    groupAvatar: group.group_image_url,
    activeMemberCount: Number(group.active_member_count) || 0,
    isGroup: true,
  };
}

/** The group listing, by conversation. If it fails, the memberships are enough. */
async function listGroups(): Promise<Map<string, Fields>> {
  if (!sessionToken()) return new Map();
  const name = 'ov_group_list_my_conversations';
  const listing = { name, parameters: groupProcedures[name] };
  // After a failure data is undefined, which the array check below turns into an empty map.
  const data = await runProcedure(listing, {}).catch((error) => {
    console.warn(
      '[Conversations] group listing RPC unavailable; falling back to active memberships',
      error.message,
    );
  });
  const groups = Array.isArray(data) ? data.map(fieldsOf) : [];
  return new Map(groups.map((group) => [String(group.conversation_id), group]));
}

type Membership = ConversationMemberRow & { conversation: ConversationRow };

/** The active ones. */
async function listMemberships(userId: string): Promise<Membership[]> {
  if (!userId) return [];
  // The embedded select brings each membership together with its conversation in one request.
  const { data, error } = await supabase
    .from('ov_conversation_members')
    .select('*, conversation:ov_conversations(*)')
    .eq('user_id', userId);
  if (error) throw error;
  return data.filter(
    ({ member_status }) => !endedMemberships.has((member_status ?? '').toLowerCase()),
  );
}

/** Muted and archived chats, by the reference in their settings. */
async function listFlags(
  userId: string,
): Promise<Map<string, Pick<Conversation, 'muted' | 'archived'>>> {
  if (!userId) return new Map();
  const { data, error } = await supabase
    .from('ov_chat_settings')
    .select('conversation_id, muted, archived')
    .eq('owner_uid', userId);
  if (error) throw error;
  // Flags that are null become false, so each settings row gives two definite values.
  return new Map(
    data.map((row) => [
      row.conversation_id,
      { muted: row.muted === true, archived: row.archived === true },
    ]),
  );
}
