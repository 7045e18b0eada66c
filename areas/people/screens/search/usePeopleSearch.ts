import { useEffect, useLayoutEffect, useState } from 'react';

import { createList, type OpenableList } from '@/store/list';
import type { FoundPerson } from '../../contacts/contactRecords';
import { searchPeople } from '../../contacts/requests/contactRequests';

export interface PeopleSearch {
  /** "" before the first search. */
  text: string;
  people: OpenableList<FoundPerson & { id: string }>;
}

const debounceTime = 400;

const searchFor = (owner: string, text: string, last?: PeopleSearch): PeopleSearch => ({
  text,
  people: createList({
    failure: 'The search got no answer.',
    cached: async () => last?.people.store.getState().rows,
    load: async () =>
      text ? (await searchPeople(owner, text)).map((one) => ({ ...one, id: one.ovUserId })) : [],
  }),
});

/** Searches while the person types. Shows the last result until the next one arrives. */
export function usePeopleSearch(owner: string, typed: string): PeopleSearch {
  const text = typed.trim();
  const [search, setSearch] = useState(() => searchFor(owner, ''));
  useEffect(() => {
    const start = () => setSearch((last) => searchFor(owner, text, last));
    const timer = text ? setTimeout(start, debounceTime) : undefined;
    return () => clearTimeout(timer);
  }, [owner, text]);
  // Before the next frame, or the last result would flicker.
  useLayoutEffect(() => search.people.open(), [search]);
  return search;
}
