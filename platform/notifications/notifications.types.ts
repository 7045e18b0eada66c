import type { QuickAction } from './quickActions';

type Fields = Record<string, unknown>;

export interface Notice {
  /** A notice takes the place of the one with the same id. */
  id: string;
  channelId: string;
  title: string;
  body: string;
  /** The group that a message was written to. */
  subtitle?: string;
  /** What a tap hands back to the app. */
  data: Fields;
  /** Offers the quick actions. */
  isChat?: boolean;
  /** For new words in a notice that has rung already. */
  isSilent?: boolean;
}

export interface NoticeChannel {
  id: string;
  name: string;
  importance: 'high' | 'max';
  /** In ms: a pause first, then in turns. */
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
  /** The same each time that the phone reports this notice. */
  id: string;
}

export interface QuickActionPress {
  notice: Notice;
  action: QuickAction;
  /** "" for the actions that take none. */
  reply: string;
  /** The same each time that the phone reports this press. */
  id: string;
}

/** What the phone shows outside of the app's own screens. */
export interface Notifications {
  /** Lets notices also appear while the app is in front. */
  showInForeground(): void;
  createChannel(channel: NoticeChannel): Promise<void>;
  readPermission(): Promise<NoticePermission>;
  askPermission(): Promise<NoticePermission>;
  show(notice: Notice): Promise<void>;
  dismiss(id: string): Promise<void>;
  /** Takes away what shows, where its data fit. */
  dismissWhere(fits: (data: Fields) => boolean): Promise<void>;
  /** Takes away what shows, and what is still to come. */
  dismissAll(): Promise<void>;
  /** Returns the function that ends the subscription. */
  onTap(handler: (tap: TappedNotice) => void): () => void;
  /** Also runs while the app is closed. One press may be reported more than once. */
  onQuickAction(handler: (press: QuickActionPress) => Promise<void>): void;
  /**
   * The last tap that nobody listened to, as the one that opened the app. Android may report it again when
   * the app starts anew.
   */
  takeMissedTap(): Promise<TappedNotice | null>;
}
