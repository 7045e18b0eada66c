/*
 * Turns the names written after an @ into tokens, then has the server match them to members. The
 * second step takes the tokens of the first and yields the fields for the message's metadata.
 */
import { type GroupMemberRow, resolveGroupMentions } from '@/areas/groups/groupService';

/** The mentions in a text, in the form that the server resolves. */
export function mentionTokensOf(text: string, members: readonly GroupMemberRow[]): string[] {
  const lowerText = text.toLowerCase();
  const names = members
    .filter(({ member_status }) => (member_status ?? 'active') === 'active')
    .map(({ display_name }) => display_name?.trim())
    .filter((name) => name && lowerText.includes(`@${name.toLowerCase()}`));
  const everyone = /(^|\s)@everyone\b/i.test(text) ? ['@everyone'] : [];
  // Two members with the same name share one token.
  return [...new Set([...names.map((name) => `@${name}`), ...everyone])];
}

/** Resolves mentions. Throws where a mentioned person has left the group. */
export async function buildGroupMentionMetadata(conversationId: string, tokens: readonly string[]) {
  const found = tokens.length ? await resolveGroupMentions(conversationId, tokens) : [];
  const isEveryone = (token: string) => token.toLowerCase() === '@everyone';
  const isFound = (token: string) =>
    (found ?? []).some((mention) =>
      isEveryone(token)
        ? mention.mention_kind === 'everyone'
        : mention.user_id && mention.token.toLowerCase() === token.toLowerCase(),
    );
  // One unmatched token stops the whole message, so no mention is dropped silently.
  if (!tokens.every(isFound)) {
    throw new Error('One or more mentioned people are no longer active Group members.');
  }
  const ids = found.filter(({ mention_kind }) => mention_kind === 'member');
  return {
    mention_user_ids: [...new Set(ids.map(({ user_id }) => user_id).filter(Boolean))],
    mention_everyone: tokens.some(isEveryone),
  };
}
