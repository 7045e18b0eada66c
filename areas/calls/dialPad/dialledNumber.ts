import { resolveContactIdentity } from '@/areas/people/contacts/contactIdentity';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import type { CallPerson } from '../records/callRecord';

export const phoneDigits = (text: string): string => text.replace(/\D/g, '');

/** Without spaces and signs. "00" becomes "+"; a national number stays one. */
export function normalizeDialPhone(text: string): string {
  const typed = text.trim();
  if (typed.startsWith('00')) return `+${phoneDigits(typed.slice(2))}`;
  return (typed.startsWith('+') ? '+' : '') + phoneDigits(typed);
}

/** The contact with this number, or whoever the server knows by it. Null for nobody. */
export async function findByNumber(
  owner: string,
  typed: string,
  contacts: readonly LocalContact[],
): Promise<CallPerson | null> {
  const number = normalizeDialPhone(typed);
  const digits = phoneDigits(number);
  const contact = contacts.find(({ phone }) => digits !== '' && phoneDigits(phone) === digits);
  if (contact?.ovUserId) return contact;
  const phone = number || typed.trim();
  const found = await resolveContactIdentity(owner, { phone });
  return found && { ...found, name: found.name || phone };
}
