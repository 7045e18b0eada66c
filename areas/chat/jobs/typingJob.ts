import { listGroupTyping } from '@/areas/groups/groupService';
import {
  type ChatActivity,
  listTypingStates,
  type TypingStateRow,
} from '@/areas/messages/repositories/typingRepository';
import { repeatable } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { serverNow } from '@/server/clock';
import { watchRows } from '@/server/watchRows';
import type { ChatState } from '../chat.types';
import { isFromOther } from '../messages/firstUnread';
import { mayParticipate } from '../status';
import type { ChatJob } from './runJobs';

const checkInterval = 7000;

interface Shown {
  label: string;
  /** In milliseconds, unless it is renewed. */
  lifetime: number;
}

const activities: Record<ChatActivity, Shown> = {
  typing: { label: 'typing...', lifetime: 5000 },
  recording: { label: 'recording voice note...', lifetime: 15_000 },
  uploading: { label: 'uploading media...', lifetime: 15_000 },
};

const groupLifetime = 6000;

/** Phones know the server's time only to the second. */
const clockDifference = 1000;

export function groupTypingLabel(names: readonly string[]): string {
  const [first, second, ...others] = names;
  if (!second) return `${first} is typing…`;
  if (!others.length) return `${first} and ${second} are typing…`;
  return `${first}, ${second} and ${others.length} others are typing…`;
}

async function findTypingMembers(conversationId: string): Promise<Shown | undefined> {
  const rows = ((await listGroupTyping(conversationId)) ?? []).filter(
    ({ expires_at }) => Date.parse(expires_at) > serverNow(),
  );
  const names = rows.map(({ display_name }) => display_name || 'A member');
  return names.length ? { label: groupTypingLabel(names), lifetime: groupLifetime } : undefined;
}

type PersonTyping = Pick<TypingStateRow, 'user_id' | 'activity_type' | 'updated_at'>;

export const peerTyping: ChatJob = {
  inputs: (chat, now, online) => online && now.listRevealed && mayParticipate(chat, now) && [],
  start(chat, isCurrent) {
    const { isGroup, conversationId, contactUid } = chat;
    let hiding: ReturnType<typeof setTimeout> | undefined;

    const show = (shown?: Shown) => {
      clearTimeout(hiding);
      const typingLabel = shown?.label ?? null;
      if (typingLabel !== chat.store.getState().typingLabel) {
        chat.store.setState({ peerTyping: typingLabel !== null, typingLabel });
      }
      if (shown) hiding = setTimeout(show, shown.lifetime);
    };
    const lastOf = ({ messages }: Pick<ChatState, 'messages'>) =>
      messages.findLast((message) => isFromOther(chat.me, message));
    // The typing of a message that came before the chat was opened may still be listed.
    let endedAt = lastOf(chat.store.getState())?.ts ?? 0;
    const typingOf = (states: readonly PersonTyping[]): Shown | undefined => {
      const state = states.find(({ user_id }) => user_id === contactUid);
      if (!state) return undefined;
      // Typing is announced again while it goes on; anything else only once, when it begins.
      const doubt = state.activity_type === 'typing' ? clockDifference : 0;
      const isOver = Date.parse(state.updated_at) <= endedAt + doubt;
      return isOver ? undefined : activities[state.activity_type];
    };
    const refreshTyping = repeatable(async () => {
      // After a failed request the label stays until its lifetime ends.
      const found = await (isGroup
        ? findTypingMembers(conversationId)
        : listTypingStates(conversationId).then(typingOf)
      ).catch(() => null);
      if (isCurrent() && found !== null) show(found);
    });

    const stopWatching = watchRows({
      name: `chatview_typing_${conversationId}`,
      // The other person's row, as the own one would come back at each change.
      tables: {
        typing: isGroup ? `conversation_id=eq.${conversationId}` : `user_id=eq.${contactUid}`,
      },
      onChange: (_, row) => {
        if (isGroup) void refreshTyping();
        else if (row.conversation_id === conversationId) {
          show(typingOf([row as unknown as PersonTyping]));
        }
      },
    });
    // A message ends the typing: the dots go as it arrives, so that the list moves only once.
    const stopListening = chat.store.subscribe((now, before) => {
      if (now.messages === before.messages || lastOf(now)?.id === lastOf(before)?.id) return;
      // What was announced before it may arrive later.
      endedAt = serverNow();
      show();
    });
    const stopRepeating = repeatInForeground(refreshTyping, checkInterval);
    void refreshTyping();
    return () => {
      stopRepeating();
      stopListening();
      stopWatching();
      show();
    };
  },
};
