import { useStore } from 'zustand';

import type { ContactsSession, ContactsState } from './contactsSession';

/** One slice of what the contacts screen knows; the component draws again only when it changes. */
export const useContacts = <Slice>(
  session: ContactsSession,
  select: (state: ContactsState) => Slice,
): Slice => useStore(session.store, select);
