/** What another app shared into this one. */
export interface SharedChatPayload {
  text: string;
  subject: string;
  mimeType: string;
  uri: string;
  uris: string[];
  receivedAt: number;
}

const nothingLeft = () => ({
  pendingCallId: null as string | null,
  pendingCallAction: null as string | null,
  pendingMessageConvId: null as string | null,
  pendingMessageId: null as string | null,
  pendingChatReply: null as string | null,
  pendingSharedChatPayload: null as SharedChatPayload | null,
  pendingOpenCofra: false,
  pendingOpenContacts: false,
  pendingCofraReceivableRef: null as string | null,
  pendingCofraView: null as string | null,
  /** The conversation on screen: its notifications stay silent. */
  __ORVANTA_ACTIVE_CHAT__: null as string | null,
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
