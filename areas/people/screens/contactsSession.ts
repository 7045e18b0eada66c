import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { onReturnToForeground } from '@/platform/app/appState';
import { push } from '@/platform/notifications/push';
import { hasOnlineAccess } from '@/server/access';
import { pushType } from '@/server/pushFields';
import { createList } from '@/store/list';
import { onceFound } from '@/store/onceFound';
import { createTasks } from '@/store/tasks';
import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '../contacts/contactRuntime';
import {
  type LocalContact,
  loadReturningLocalContacts,
  subscribeToLocalContacts,
} from '../contacts/localContacts';
import { loadLocalBlockStates } from '../relationships/localBlocks';
import { loadLocalRelationshipStates } from '../relationships/localStates';
import { receiveRelationshipEvents } from '../relationships/relationshipEvents';
import type { LocalRelationshipState, ReturningContact } from '../storedKeys';
import { createRequestLists } from './requests/requestLists';

export type ContactsTab = 'contacts' | 'incoming' | 'pending';

export interface ContactsState {
  tab: ContactsTab;
  searchText: string;
  returned: ReturningContact[];
  /** Ended relationships, by the contact's id. */
  endedById: ReadonlyMap<string, LocalRelationshipState>;
  blockedIds: ReadonlySet<string>;
  /** The contact whose page is open. */
  openedContact: LocalContact | null;
}

/** The state of the contacts screen for one account. */
export function createContactsSession(owner: string) {
  const store = createStore<ContactsState>(() => ({
    tab: 'contacts',
    searchText: '',
    returned: [],
    endedById: new Map(),
    blockedIds: new Set(),
    openedContact: null,
  }));
  const requests = createRequestLists(owner);
  /** By the id of the contact or request. */
  const tasks = createTasks();
  const beginMarks = latestOnly();

  /** Loads returned, ended and blocked contacts. Unreadable lists count as empty. */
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

  const contacts = createList<LocalContact>({
    failure: 'Your contacts could not be loaded.',
    async load() {
      // A new contact may no longer be marked as returned or ended.
      const [rows] = await Promise.all([loadPhoneAuthoritativeContacts(owner), readMarks()]);
      return rows;
    },
    watch: (onChange) => subscribeToLocalContacts(owner, onChange),
  });

  /** Shows the phone's data first, then the server's. */
  async function load(isOnline = hasOnlineAccess()): Promise<void> {
    await contacts.refresh();
    if (!isOnline) return;
    receiveRelationshipEvents(owner)
      .then(readMarks)
      .catch((error) => console.warn('[Contacts] relationship event refresh failed', error));
    // It writes to the phone's list, which `contacts` watches.
    refreshPhoneContactsFromServer(owner, [])
      .then(readMarks)
      .catch((error) => console.warn('[Contacts] background metadata refresh failed', error));
  }

  /** Reloads the lists when a push announces a change, so that they agree with it. */
  const followPushes = () =>
    push.onMessage(({ data }) => {
      const type = pushType(data);
      if (type.startsWith('contact_request')) void requests.refresh();
      if (type.startsWith('relationship_')) void load();
    });

  return {
    owner,
    store,
    contacts,
    requests,
    tasks,
    load,
    readMarks,
    /** Follows the phone's data and, online, the server's. Returns the function that ends it. */
    follow(isOnline: boolean): () => void {
      const ends = [
        contacts.open(),
        onReturnToForeground(() => load()),
        ...(isOnline ? [followPushes()] : []),
      ];
      return () => {
        for (const end of ends) end();
      };
    },
    showTab: (tab: ContactsTab) => store.setState({ tab }),
    /** For requests from elsewhere: a contact's page would cover the list. */
    showList: (tab: ContactsTab) => store.setState({ tab, openedContact: null }),
    search: (searchText: string) => store.setState({ searchText }),
    openContact: (openedContact: LocalContact) => store.setState({ openedContact }),
    /** The contact may be new to this phone. Until they are listed, the list shows. */
    openOnceListed(ovUserId: string): void {
      store.setState({ tab: 'contacts', openedContact: null });
      onceFound(contacts.store, {
        find: () => contacts.store.getState().rows.find((each) => each.ovUserId === ovUserId),
        isWaiting: () => store.getState().tab === 'contacts' && !store.getState().openedContact,
        open: (openedContact) => store.setState({ openedContact }),
      });
    },
    closeContact({ ovUserId }: LocalContact) {
      const { openedContact } = store.getState();
      if (openedContact?.ovUserId === ovUserId) store.setState({ openedContact: null });
    },
  };
}

export type ContactsSession = ReturnType<typeof createContactsSession>;
