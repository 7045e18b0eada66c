import type { ChatConversation } from '@/lib/chat';
import type { SharedChatPayload } from '@/lib/navigation/handOff';
import { LoadingState } from '../ui/LoadingState';
import { Screen } from '../ui/Screen';

export interface ChatViewProps {
  contact: ChatConversation;
  /** Leaves the chat: the header's arrow and the phone's back call it when nothing is open on top. */
  onBack?: () => void;
  /** What another app shared into this chat. */
  initialSharedPayload?: SharedChatPayload | null;
  onSharedPayloadConsumed?: () => void;
  /** A message to go to and to mark. */
  initialTargetMessageId?: string;
  onTargetMessageConsumed?: () => void;
}

/** One conversation. Another contact mounts the screen anew. */
export function ChatView(_: ChatViewProps) {
  return (
    <Screen scrolls={false}>
      <LoadingState />
    </Screen>
  );
}
