/*
 * Compares merging a refresh into 2,000 stored contacts with merging one into 200. `refreshOf`
 * stores the list under an owner of its own and returns just the merge, which keeps the
 * preparation outside the clock. Ten times the contacts may take fifteen times as long: enough for
 * linear growth, but not for quadratic growth, which would come near a hundred.
 */
import { normalizeLocalContact, updateLocalContacts } from '@/areas/people/contacts/localContacts';
import { type ContactNews, withNews } from '@/areas/people/contacts/refreshContacts';
import { type Rows, timeRatio } from './measure';

/** Applies a refresh to a list of this many contacts. */
async function refreshOf(count: number) {
  const owner = `owner of ${count}`;
  const news = new Map<string, ContactNews>();
  const contacts = Array.from({ length: count }, (_, index) => {
    const ovUserId = `person ${index}`;
    const metadata = { lifecycleStatus: 'active' as const, lifecycleCheckedAt: index };
    news.set(ovUserId, { fate: 'kept', ovUserId, avatar: `${index}.jpg`, metadata });
    const phone = `+23480${String(index).padStart(8, '0')}`;
    return normalizeLocalContact({ ovUserId, phone, name: `${index % 97} Person` }) ?? {};
  });
  await updateLocalContacts(owner, () => contacts);
  return () => updateLocalContacts(owner, (stored) => withNews(stored, news));
}

export const rows: Rows = async () => [
  {
    what: 'Merging a refreshed list into 2,000 contacts',
    comparedWith: 'into 200',
    ratio: await timeRatio(await refreshOf(2000), await refreshOf(200)),
    limit: 15,
  },
];
