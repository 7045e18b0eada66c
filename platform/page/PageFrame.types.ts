import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface PageFrameHandle {
  /** Sends a message event with this text. Lost if the page doesn't listen yet. */
  post(text: string): void;
  /** Gives the page the keyboard's focus. */
  focus(): void;
}

export interface PageFrameProps {
  ref?: Ref<PageFrameHandle>;
  /** The whole page: it can't load anything else. */
  html: string;
  /** For screen readers. */
  label: string;
  onMessage: (text: string) => void;
  onFailure: (reason: string) => void;
  style?: StyleProp<ViewStyle>;
}
