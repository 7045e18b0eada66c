import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface PageFrameHandle {
  /** Reaches the page as a message event with this text. Lost until the page listens. */
  post(text: string): void;
  /** Makes the page the one that the keyboard writes in. */
  focus(): void;
}

export interface PageFrameProps {
  ref?: Ref<PageFrameHandle>;
  /** The whole page: it loads nothing else and leads nowhere. */
  html: string;
  /** Says what the page is to those who don't see it. */
  label: string;
  onMessage: (text: string) => void;
  onFailure: (reason: string) => void;
  style?: StyleProp<ViewStyle>;
}
