import type { Href } from 'expo-router';
import { createStore } from 'zustand/vanilla';

import {
  kelboNoticeKey,
  workspaceRecordKey,
  workspaceRequestKey,
  workspaceReturnKey,
  workspaceShopKey,
  workspaceTargetKey,
} from './storedKeys';

/** What another app shared into this one. */
export interface SharedChatPayload {
  text: string;
  subject: string;
  mimeType: string;
  uri: string;
  uris: string[];
  /** Of a file whose address doesn't tell it. */
  name?: string;
  receivedAt: number;
}

/** Where somebody came from to pay, and is led back to: the tailoring workspace or a chat. */
export type PaymentOrigin = 'workspace' | { conversationId: string };

/** Requests that one part of the app may leave for another, by name. */
export interface Inbox {
  /** For the app's frame: the page to open as soon as the session is found valid. */
  pendingPage: Href;

  /** For the call runtime: the call to show, and what was chosen on the phone's own ringing screen. */
  pendingCallId: string;
  pendingCallAction: string;
  /** For the call engine: whom to call. A group's id is that of its conversation. */
  pendingOutgoingCall: {
    ovUserId: string;
    name: string;
    avatar: string;
    phone?: string;
    isVideo: boolean;
    isGroup?: boolean;
  };

  /** For the conversation list: the chat to open, by its id or its person, and the message to show. */
  pendingMessageConvId: string;
  pendingMessageContactUid: string;
  pendingMessageId: string;
  /** The same for a person who may have no conversation yet. */
  pendingMessagePerson: { ovUserId: string; name: string; phone?: string; avatar?: string | null };
  /** For the conversation list: content to share into a chat that the user chooses. */
  pendingSharedChatPayload: SharedChatPayload;
  /** For the open chat, if it is this conversation: the message to show, and text for the composer. */
  pendingChatTarget: { conversationId: string; messageId: string };
  pendingChatReply: { conversationId: string } & Partial<SharedChatPayload>;

  /** For the Chat tab: the section to show. */
  pendingOpenContacts: true;
  /** For the visible section of the Chat tab. */
  pendingSearch: true;
  pendingShowArchived: true;
  pendingNewGroup: true;
  pendingAddContact: true;
  /** For the contacts: whose page to open, by the person's id. */
  pendingContact: string;

  /** For the Services tab, or Settings if that opens first: show the wallet. */
  pendingOpenCofra: true;
  /** For the Services tab: show the modules, also if the wallet covers them. */
  pendingShowModules: true;
  /** For the wallet: the first view, and the receivable to pay. */
  pendingCofraView: string;
  pendingCofraReceivableRef: string;
  pendingCofraOrigin: PaymentOrigin;
  /** For the Services tab: open this module, for what a notification has said. */
  pendingOpenModule: { id: 'brovik-manager' | 'kelbo'; news: string };
  /** For the Services tab: what the person had come to pay is paid. */
  pendingPaymentReturn: PaymentOrigin;
}

/** Parts of one request: leaving any of them replaces all. */
const together: (keyof Inbox)[][] = [
  ['pendingCallId', 'pendingCallAction'],
  [
    'pendingMessageConvId',
    'pendingMessageContactUid',
    'pendingMessageId',
    'pendingMessagePerson',
    'pendingChatTarget',
  ],
  ['pendingCofraReceivableRef', 'pendingCofraOrigin'],
];

const store = createStore<Partial<Inbox>>(() => ({}));

/**
 * How one part of the app asks another to do something once: it leaves a request here, and the other
 * part takes it, whether it is already open or opens later. Screens use `useInbox`.
 */
export const inbox = {
  /** Replaces an older request of the same name; `undefined` or "" removes it. */
  leave(left: Partial<Inbox>): void {
    const replaced = together.filter((names) => names.some((name) => name in left)).flat();
    const nothing = Object.fromEntries(replaced.map((name) => [name, undefined]));
    store.setState({ ...nothing, ...left });
  },

  look: <Name extends keyof Inbox>(name: Name): Inbox[Name] | null =>
    store.getState()[name] || null,

  take<Name extends keyof Inbox>(name: Name): Inbox[Name] | null {
    const left = inbox.look(name);
    if (left !== null) store.setState({ [name]: undefined });
    return left;
  },

  /** Runs the listener after each change. Returns the function that ends this. */
  onChange: (listener: () => void): (() => void) => store.subscribe(listener),

  /** For a change of account: requests belong to the person who made them. */
  clear: (): void => store.setState({}, true),
};

/** Requests that survive a restart and reach the script runtimes of features: the phone stores them. */
const keptKeys = {
  BROVIK_PENDING_NOTIFICATION_TARGET: workspaceTargetKey,
  BROVIK_PENDING_NOTIFICATION_RECORD_ID: workspaceRecordKey,
  BROVIK_PENDING_NOTIFICATION_REQUEST_ID: workspaceRequestKey,
  BROVIK_PENDING_FIND_TAILOR_SHOP_ID: workspaceShopKey,
  KELBO_PENDING_NOTIFICATION: kelboNoticeKey,
  pendingBrovikManagerReturnContext: workspaceReturnKey,
};

type KeptName = keyof typeof keptKeys;

export const keptInbox = {
  leave: (name: KeptName, text: string): Promise<void> => keptKeys[name].set(text),
  look: (name: KeptName): Promise<string | null> => keptKeys[name].get(),
  async take(name: KeptName): Promise<string | null> {
    const text = await keptKeys[name].get();
    if (text !== null) await keptKeys[name].remove();
    return text;
  },
};
