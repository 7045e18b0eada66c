import { localMessageServerIds } from '@/areas/messages/localRecord';
import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import { fieldsOf } from '@/base/fields';

/** Compares with all ids of a message: those of its phone and of the server. */
export function messageMatchesReference(message: ChatMessage, reference: string): boolean {
  const wanted = reference.trim();
  const { message_id } = fieldsOf(message.metadata);
  return (
    wanted !== '' &&
    [...localMessageServerIds(message as LocalMessage), message_id].includes(wanted)
  );
}
