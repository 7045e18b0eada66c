import { createStore } from 'zustand/vanilla';

import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { pageState } from '@/store/pageState';
import type { ConsolePage } from '../consolePage';

const ids = /\b[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}\b/gi;

/** Of the people in the console's lists, by their ids. "" while nobody knows. */
export const peopleNames = pageState(() =>
  createStore<Readonly<Record<string, string>>>(() => ({})),
);

/** Asks for the names of those whose ids stand in a text. Not all ids are people's. */
export function learnNames(page: ConsolePage, text: string): void {
  const names = peopleNames(page);
  const unknown = (text.match(ids) ?? []).filter((id) => !(id in names.getState()));
  if (!unknown.length) return;
  names.setState(Object.fromEntries(unknown.map((id) => [id, ''])));
  getProfileIdentityMetadata(unknown).then(
    (found) => names.setState(Object.fromEntries(found.map(({ id, name }) => [id, name]))),
    // Their ids show, by which the search finds them.
    (error: unknown) => console.warn('[CommandCenter] names not loaded', error),
  );
}

/** With the people's names in place of their ids. */
export const withNames = (text: string, names: Readonly<Record<string, string>>): string =>
  text.replace(ids, (id) => names[id] || id);
