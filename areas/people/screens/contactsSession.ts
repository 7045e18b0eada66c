import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { onReturnToForeground } from '@/platform/app/appState';
import { push } from '@/platform/notifications/push';
import { hasOnlineAccess } from '@/server/access';
import { pushType } from '@/server/pushFields';
import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '../contacts/contactRuntime';
import {
  type LocalContact,
  loadReturningLocalContacts,
  type ReturningContact,
  subscribeToLocalContacts,
} from '../contacts/localContacts';
import { loadLocalBlockStates } from '../relationships/localBlocks';
import {
  type LocalRelationshipState,
  loadLocalRelationshipStates,
} from '../relationships/localStates';
import { receiveRelationshipEvents } from '../relationships/relationshipEvents';
import { createRequestLists } from './requests/requestLists';

export type ContactsTab = 'contacts' | 'incoming' | 'pending';

export interface ContactsState {
  tab: ContactsTab;
  isLoading: boolean;
  /** What the contacts are searched for. */
  searchText: string;
  contacts: LocalContact[];
  returned: ReturningContact[];
  /** How relationships ended, by the contact's id. */
  endedById: ReadonlyMap<string, LocalRelationshipState>;
  blockedIds: ReadonlySet<string>;
  /** The contact whose page is open. */
  openedContact: LocalContact | null;
  /** Whose relationship is being changed. Null for nobody: a contact may have an empty id. */
  busyContactId: string | null;
  deletingContactId: string | null;
}

/** Everything that the contacts screen knows of one account, whatever part of it shows. */
export function createContactsSession(owner: string) {
  const store = createStore<ContactsState>(() => ({
    tab: 'contacts',
    isLoading: true,
    searchText: '',
    contacts: [],
    returned: [],
    endedById: new Map(),
    blockedIds: new Set(),
    openedContact: null,
    busyContactId: null,
    deletingContactId: null,
  }));
  const requests = createRequestLists(owner);
  const beginRead = latestOnly();
  const beginMarks = latestOnly();

  async function readContacts(): Promise<void> {
    const isCurrent = beginRead();
    const contacts = await loadPhoneAuthoritativeContacts(owner);
    if (isCurrent()) store.setState({ contacts });
  }

  /** What marks a contact as returned, ended or blocked. A list that can't be read is empty. */
  async function readMarks(): Promise<void> {
    const isCurrent = beginMarks();
    const [returned, states, blocks] = await Promise.all([
      loadReturningLocalContacts(owner).catch(() => []),
      loadLocalRelationshipStates(owner).catch(() => []),
      loadLocalBlockStates(owner).catch(() => []),
    ]);
    if (!isCurrent()) return;
    store.setState({
      returned,
      endedById: new Map(states.map((state) => [state.contactOvUserId, state])),
      blockedIds: new Set(blocks.map((block) => block.contactOvUserId)),
    });
  }

  /** What the phone has shows first; the server's news comes in behind it. */
  async function load(isOnline = hasOnlineAccess()): Promise<void> {
    await Promise.all([readContacts(), readMarks()]);
    store.setState({ isLoading: false });
    if (!isOnline) return;
    receiveRelationshipEvents(owner)
      .then(readMarks)
      .catch((error) => console.warn('[Contacts] relationship event refresh failed', error));
    // Whatever it changes is written to the phone's list, which is followed below.
    refreshPhoneContactsFromServer(owner, store.getState().contacts)
      .then(readMarks)
      .catch((error) => console.warn('[Contacts] background metadata refresh failed', error));
  }

  /** The person just read of a request, an acceptance or an end: the lists must not say otherwise. */
  const followPushes = () =>
    push.onMessage(({ data }) => {
      const type = pushType(data);
      if (type.startsWith('contact_request')) void requests.refresh();
      if (type.startsWith('relationship_')) void load();
    });

  return {
    owner,
    store,
    requests,
    load,
    readMarks,
    /** Keeps up with the phone and, online, with the server. Returns the function that ends this. */
    follow(isOnline: boolean): () => void {
      const ends = [
        // Who has become a contact again is no longer marked.
        subscribeToLocalContacts(owner, () => void Promise.all([readContacts(), readMarks()])),
        onReturnToForeground(() => load()),
        ...(isOnline ? [requests.poll(readMarks), followPushes()] : []),
      ];
      return () => {
        for (const end of ends) end();
      };
    },
    showTab: (tab: ContactsTab) => store.setState({ tab }),
    search: (searchText: string) => store.setState({ searchText }),
    openContact: (openedContact: LocalContact) => store.setState({ openedContact }),
    closeContact({ ovUserId }: LocalContact) {
      const { openedContact } = store.getState();
      if (openedContact?.ovUserId === ovUserId) store.setState({ openedContact: null });
    },
  };
}

export type ContactsSession = ReturnType<typeof createContactsSession>;
