/*
 * Turns a group's event rows into messages of the type system, which count as read from the start.
 * The event type picks the sentence, and the names in the row fill it.
 */
import type { GroupSystemEventRow } from '@/areas/groups/records';
import type { LocalMessage } from '@/areas/messages/records';

type Sentence = (subject: string, actor: string) => string;

/**
 * Each sentence is given both names; those about the group itself skip the subject.
 */
const sentences: Record<string, Sentence> = {
  member_joined: (subject) => `${subject} joined the group`,
  member_left: (subject) => `${subject} left the group`,
  member_removed: (subject) => `${subject} was removed from the group`,
  admin_promoted: (subject) => `${subject} is now an Admin`,
  admin_demoted: (subject) => `${subject} is now a Member`,
  group_renamed: (_, actor) => `${actor} renamed the group`,
  purpose_changed: (_, actor) => `${actor} updated the group purpose`,
  group_deleted: (_, actor) => `${actor} deleted the group`,
};

/** A group's event as a message in the list. */
export function mapGroupSystemEvent(
  conversationId: string,
  event: GroupSystemEventRow,
): LocalMessage {
  const actor = event.actor_display_name || 'A group administrator';
  // An empty name counts as missing. With only the actor Ann, a join reads "Ann joined the group".
  const subject = event.subject_display_name || event.actor_display_name || 'A member';
  // A type that has no sentence gets the general text.
  const text = sentences[event.event_type]?.(subject, actor) ?? 'Group information changed';
  // A date that can't be parsed gives NaN and so becomes the present time.
  const time = Date.parse(event.created_at) || Date.now();
  // The same event gets the same message id each time.
  return newSystemMessage(conversationId, event.event_id, text, time);
}

/** A line between the messages that says what has happened. Only this phone has it. */
export const newSystemMessage = (
  conversationId: string,
  id: string,
  text: string,
  ts: number,
): LocalMessage => ({
  id: `system:${id}`,
  conversationId,
  type: 'system',
  sender: 'system',
  senderName: 'Orvanta',
  text,
  plainText: text,
  ts,
  status: 'read',
});
