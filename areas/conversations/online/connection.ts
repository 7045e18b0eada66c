import { listMyGroupInvitations, listPrivateNews } from '@/areas/groups/groupService';
import { refreshPhoneContactsFromServer } from '@/areas/people/contacts/contactRuntime';
import { persistent } from '@/base/async';
import { changeRecords, type ListSession, type OnlineList } from '../listSession';
import { hydrateDirectConversationProfiles } from './directProfiles';
import { followConversations } from './feed';
import { fetchChanges, fetchListing, takeChanges, takeListing } from './listing';
import { type LastMessages, readSealedPreviews } from './sealedPreviews';

export interface ListConnection extends OnlineList {
  refresh(): void;
  /** Loads what no change feed reports: the contacts' pictures, and expired invitations. */
  refreshOnView(): void;
  /** Follows what changes. Live again, it first loads what was missed. */
  setLive(isLive: boolean): void;
  close(): void;
}

export function connectList(session: ListSession): ListConnection {
  const { owner, store } = session;
  let endFeed: (() => void) | null = null;
  /** Last messages that came with changes, until they are read. */
  let lastMessages: LastMessages = new Map();

  const details = persistent(async () => {
    const listed = lastMessages;
    lastMessages = new Map();
    await hydrateDirectConversationProfiles(connection);
    await readSealedPreviews(connection, listed);
  }, '[Messages] last messages could not be read:');

  // Calls during a listing lead to one more after it, as the running one may have missed their
  // change.
  const listing = persistent(async () => {
    const changes = session.listed && (await fetchChanges(owner, session.listed));
    const { conversations, listed, ...more } = changes ?? (await fetchListing(owner));
    if (!connection.isOpen) return;
    const take = changes ? takeChanges : takeListing;
    await changeRecords(session, (records) => take(owner, records, conversations));
    // A list that was closed meanwhile has not taken them, and asks again.
    if (!connection.isOpen) return;
    session.listed = listed;
    lastMessages = new Map([...lastMessages, ...(more.lastMessages ?? [])]);
    void details.run();
  }, 'Messages conversations load failed:');

  const invitations = persistent(async () => {
    const pending = await listMyGroupInvitations('pending');
    if (connection.isOpen) store.setState({ invitations: Array.isArray(pending) ? pending : [] });
  }, '[Messages] pending group invitations load failed');

  const privateNews = persistent(async () => {
    const groups = await listPrivateNews();
    if (connection.isOpen) store.setState({ privateNews: groups });
  }, '[Messages] news of private discussions load failed');

  const connection: ListConnection = {
    session,
    isOpen: true,
    asked: new Set(),
    failures: new Map(),
    refresh: listing.run,
    refreshOnView() {
      void invitations.run();
      // It writes to the phone's contacts, which the list subscribes to.
      void refreshPhoneContactsFromServer(owner, session.contacts ?? []);
    },
    setLive(isLive) {
      if (isLive === (endFeed !== null)) return;
      endFeed?.();
      endFeed = isLive
        ? followConversations(owner, {
            onConversations: connection.refresh,
            onInvitations: invitations.run,
            onPrivateNews: privateNews.run,
          })
        : null;
      // Others may be following already: then nobody reports what came before this.
      if (isLive) void connection.refresh();
    },
    close() {
      connection.isOpen = false;
      listing.stop();
      details.stop();
      invitations.stop();
      privateNews.stop();
      connection.setLive(false);
    },
  };
  connection.refresh();
  connection.refreshOnView();
  return connection;
}
