/*
 * Supplies the contacts that can be invited and keeps them up to date while the component is
 * mounted. The contacts are loaded first, then handed to a server refresh, and each notice from
 * the subscription loads them again.
 */
import { useEffect, useState } from 'react';

import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '@/areas/people/contacts/contactRuntime';
import { type LocalContact, subscribeToLocalContacts } from '@/areas/people/contacts/localContacts';
import { isCanonicalUserId } from '@/server/access';

/** The contacts who have an account; null until they are loaded. */
export function useInvitable(me: string): readonly LocalContact[] | null {
  const [people, setPeople] = useState<readonly LocalContact[] | null>(null);
  useEffect(() => {
    // Cleared by the cleanup, so a load that ends after unmounting or after a change of me cannot
    // overwrite the newer state.
    let isCurrent = true;
    const load = async () => {
      const contacts = await loadPhoneAuthoritativeContacts(me);
      // Leaves out contacts without a valid account id and the user's own entry. Only the state is
      // filtered; load returns the full list, which the refresh needs.
      const canJoin = ({ ovUserId }: LocalContact) =>
        isCanonicalUserId(ovUserId) && ovUserId !== me;
      if (isCurrent) setPeople(contacts.filter(canJoin));
      return contacts;
    };
    // The changes of the refresh arrive through the subscription.
    void load().then((contacts) => refreshPhoneContactsFromServer(me, contacts));
    const end = subscribeToLocalContacts(me, load);
    return () => {
      isCurrent = false;
      end();
    };
  }, [me]);
  return people;
}
