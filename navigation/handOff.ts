/** What another app shared into this one. */
export interface SharedChatPayload {
  text: string;
  subject: string;
  mimeType: string;
  uri: string;
  uris: string[];
  receivedAt: number;
}

interface HandOff {
  /** For the call engine: the call to show, and what the person chose on the phone's own screen. */
  pendingCallId: string | null;
  pendingCallAction: string | null;
  /** For the list of chats: the one to open, and what to show or to write there. */
  pendingMessageConvId: string | null;
  pendingMessageId: string | null;
  pendingChatReply: string | null;
  pendingSharedChatPayload: SharedChatPayload | null;
  /** For the Chat tab: begin with its contacts. */
  pendingOpenContacts: boolean;
  /** For the Services tab: open the wallet. */
  pendingOpenCofra: boolean;
  /** For the wallet: the view to begin with, and what the person came to pay. */
  pendingCofraView: string | null;
  pendingCofraReceivableRef: string | null;
  /** The conversation on screen: its notifications stay silent. */
  __ORVANTA_ACTIVE_CHAT__: string | null;
}

const nothingLeft = (): HandOff => ({
  pendingCallId: null,
  pendingCallAction: null,
  pendingMessageConvId: null,
  pendingMessageId: null,
  pendingChatReply: null,
  pendingSharedChatPayload: null,
  pendingOpenContacts: false,
  pendingOpenCofra: false,
  pendingCofraView: null,
  pendingCofraReceivableRef: null,
  __ORVANTA_ACTIVE_CHAT__: null,
});

/**
 * What one part of the app leaves for the screen that will act on it, which then clears it. These
 * live as long as the app runs and belong to nobody's state: a screen reads them when it opens.
 */
export const handOff = nothingLeft();

/** The next person gets nothing that was meant for this one, such as a reply begun elsewhere. */
export function clearHandOff(): void {
  Object.assign(handOff, nothingLeft());
}
