import { useStore } from 'zustand';

import type { ContactsSession, ContactsState } from './contactsSession';

/** Selects from the screen's state; the component draws again only when the result changes. */
export const useContacts = <Slice>(
  session: ContactsSession,
  select: (state: ContactsState) => Slice,
): Slice => useStore(session.store, select);
