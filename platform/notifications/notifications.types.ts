import type { QuickAction } from './quickActions';

type Fields = Record<string, unknown>;

export interface Notice {
  /** A notification replaces the one with the same id. */
  id: string;
  channelId: string;
  title: string;
  body: string;
  /** Returned to the app with a tap. */
  data: Fields;
  /** Shows the quick actions. */
  isChat?: boolean;
  /** For updates of a notification that has already made a sound. */
  isSilent?: boolean;
}

export interface NoticeChannel {
  id: string;
  name: string;
  importance: 'high' | 'max';
  /** In ms: first a pause, then vibrations and pauses in turn. */
  vibration: number[];
  isSilent?: boolean;
  bypassesDoNotDisturb?: boolean;
}

export interface NoticePermission {
  isGranted: boolean;
  /** False once the person has refused for good. */
  canAsk: boolean;
}

export interface TappedNotice {
  data: Fields;
  /** When it was shown, in ms; 0 if unknown. */
  shownAt: number;
}

/** The phone's notifications. */
export interface Notifications {
  /** Also shows notifications while the app is in front. */
  showInForeground(): void;
  createChannel(channel: NoticeChannel): Promise<void>;
  readPermission(): Promise<NoticePermission>;
  askPermission(): Promise<NoticePermission>;
  show(notice: Notice): Promise<void>;
  dismiss(id: string): Promise<void>;
  dismissWhere(fits: (data: Fields) => boolean): Promise<void>;
  /** Also cancels scheduled ones. */
  dismissAll(): Promise<void>;
  /** Returns the function that ends the subscription. */
  onTap(handler: (data: Fields) => void): () => void;
  /** Also called without a screen. `reply` is "" for actions without one. */
  onQuickAction(handler: (notice: Notice, action: QuickAction, reply: string) => void): void;
  /** A tap from before `onTap`, such as the one that opened the app. Returned only once. */
  takeMissedTap(): Promise<TappedNotice | null>;
}
