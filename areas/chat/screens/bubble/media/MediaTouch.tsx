import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { Touchable } from '@/ui/Touchable';
import { useLongPress } from '../../list/useLongPress';

interface MediaTouchProps {
  message: ChatMessage;
  label: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A part of a message that opens on a press. Holding it does the same as holding the message. */
export const MediaTouch = ({ message, label, ...others }: MediaTouchProps) => (
  <Touchable feedback="fade" accessibilityLabel={label} {...useLongPress(message)} {...others} />
);
