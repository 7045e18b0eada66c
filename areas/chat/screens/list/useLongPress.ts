import type { ChatMessage } from '@/areas/messages/records';
import { ignoreLiftedFinger } from '@/platform/touch/longPress';
import { useChatScreen } from '../chatContext';

/** Opens the message's actions when it is held. */
export function useLongPress(message: ChatMessage) {
  const { handleLongPress } = useChatScreen();
  return {
    delayLongPress: 350,
    onLongPress() {
      ignoreLiftedFinger();
      handleLongPress(message);
    },
  };
}
