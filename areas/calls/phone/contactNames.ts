import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import { subscribeToLocalContacts } from '@/areas/people/contacts/localContacts';
import { latestOnly } from '@/base/async';
import type { CallRecord } from '@/contract/calls';
import { callService } from '@/platform/calls/callService';
import type { End } from '../engine/callEngine.types';

let names: ReadonlyMap<string, string> = new Map();

/** People call their contacts by the names under which they keep them, not by those of the profiles. */
export const contactName = (userId: string, profileName: string): string =>
  names.get(userId) || profileName;

export const isContact = (userId: string): boolean => names.has(userId);

/** A call that this phone gets, from whom its person knows. */
export const withCallerName = (call: CallRecord): CallRecord => ({
  ...call,
  fromName: contactName(call.callerOvUserId, call.fromName),
});

function setNames(entries: [userId: string, name: string][]): void {
  names = new Map(entries);
  callService?.setContactNames?.(Object.fromEntries(entries)).catch(() => {});
}

const beginLoading = latestOnly();

async function loadNames(owner: string): Promise<void> {
  const isCurrent = beginLoading();
  const contacts = await loadPhoneAuthoritativeContacts(owner);
  if (isCurrent()) setNames(contacts.map(({ ovUserId, name }) => [ovUserId, name]));
}

/** Knows the names of this person's contacts until the returned function is called. */
export function followContactNames(owner: string): End {
  const load = () => void loadNames(owner);
  load();
  const stop = subscribeToLocalContacts(owner, load);
  return () => {
    stop();
    // What is still loading would stay on the phone of the next person.
    beginLoading();
    setNames([]);
  };
}
