import { firstText } from '@/base/fields';
import type { BrovikClient } from '../../records/people/clients';
import type { BrovikColleagueEntry } from './colleagues';

/** Somebody in the list of clients and colleagues. */
export type Person = BrovikClient | BrovikColleagueEntry;

/** A linked business, as it describes itself. Others are entries of the business's own book. */
export const isLinkedBusiness = (person: Person): person is BrovikColleagueEntry =>
  person.isB2BColleague === true;

export const isColleague = (person: Person): boolean =>
  isLinkedBusiness(person) || person.kind.includes('colleague');

export const filledIn = (entries: readonly { value?: string }[]): number =>
  entries.filter(({ value }) => String(value ?? '').trim() !== '').length;

export const isMeasured = (person: Person): boolean =>
  !isLinkedBusiness(person) && filledIn(person.measurements) > 0;

const accountOf = (person: Person) =>
  firstText(person, 'authoritativeBusinessUid', 'clientUid', 'uid');

/** Not the row's `shop_id`: that is the business whose card the client has kept. */
export const shopIdOf = (person: Person): string =>
  firstText(person, 'shopId', 'stableShopId').toUpperCase();

/** The book, and the linked businesses that it doesn't hold already. */
export function peopleOf(
  clients: readonly BrovikClient[],
  colleagues: readonly BrovikColleagueEntry[],
): Person[] {
  const accounts = new Set(clients.map(accountOf).filter(Boolean));
  const shops = new Set(clients.map(shopIdOf).filter(Boolean));
  const added = colleagues.filter(
    (colleague) => !accounts.has(accountOf(colleague)) && !shops.has(shopIdOf(colleague)),
  );
  return [...clients, ...added];
}

/** By a part of the name, the phone number as it was typed, or the shop id. */
export function findPeople<Found extends Person>(
  people: readonly Found[],
  search: string,
): Found[] {
  const wanted = search.toLowerCase();
  return people.filter(
    (person) =>
      person.fullName.toLowerCase().includes(wanted) ||
      person.phone.includes(search) ||
      shopIdOf(person).toLowerCase().includes(wanted),
  );
}
