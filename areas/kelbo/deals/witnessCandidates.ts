import { type LocalContact, loadLocalContacts } from '@/areas/people/contacts/localContacts';
import { useAppStore } from '@/store/appStore';

/** Contacts without an account have ids of another form. */
const accountId = /^[\da-f]{8}-[\da-f]{4}-[1-8][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

const mostShown = 15;

/** Whom the signed-in person can name as witness. */
export async function loadWitnessCandidates(): Promise<LocalContact[]> {
  const { user } = useAppStore.getState();
  const me = user?.ovUserId || user?.uid;
  if (!me) return [];
  const contacts = await loadLocalContacts(me);
  return contacts.filter(({ ovUserId }) => ovUserId !== me && accountId.test(ovUserId));
}

export const searchCandidates = (candidates: readonly LocalContact[], search: string) =>
  candidates
    .filter(({ name }) => name.toLowerCase().includes(search.trim().toLowerCase()))
    .slice(0, mostShown);
