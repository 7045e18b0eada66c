import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import { plainLetters } from '@/base/plainLetters';
import type { BrovikClient } from '../../records/people/clients';
import type { BrovikColleagueEntry } from './colleagues';

/** Somebody in the list of clients and colleagues. */
export type Person = BrovikClient | BrovikColleagueEntry;

/** A linked business, as it describes itself. Others are entries of the business's own book. */
export const isLinkedBusiness = (person: Person): person is BrovikColleagueEntry =>
  'isB2BColleague' in person;

export const isColleague = (person: Person): boolean =>
  isLinkedBusiness(person) || person.kind.includes('colleague');

export const filledIn = (entries: readonly { value?: string }[]): number =>
  entries.filter(({ value }) => String(value ?? '').trim() !== '').length;

export const isMeasured = (person: Person): boolean =>
  !isLinkedBusiness(person) && filledIn(person.measurements) > 0;

/** Only linked businesses have one. */
export const shopIdOf = (person: Person): string =>
  isLinkedBusiness(person) ? person.shopId.toUpperCase() : '';

/** The book, and the linked businesses that it doesn't hold already. */
export function peopleOf(
  clients: readonly BrovikClient[],
  colleagues: readonly BrovikColleagueEntry[],
): Person[] {
  const accounts = new Set(clients.map(({ clientUid }) => clientUid));
  return [...clients, ...colleagues.filter(({ clientUid }) => !accounts.has(clientUid))];
}

/** By name, phone number or shop id. */
export function findPeople<Found extends Person>(
  people: readonly Found[],
  search: string,
): Found[] {
  const wanted = plainLetters(search);
  return people.filter(
    (person) =>
      fitsPerson({ name: person.fullName, phone: person.phone }, search) ||
      shopIdOf(person).toLowerCase().includes(wanted),
  );
}
