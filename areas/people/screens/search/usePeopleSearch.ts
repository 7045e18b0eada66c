import { useEffect, useState } from 'react';

import type { FoundPerson } from '../../contacts/contactRecords';
import { searchPeople } from '../../contacts/requests/contactRequests';

interface Answer {
  text: string;
  people: FoundPerson[];
  hasFailed: boolean;
}

export interface PeopleSearchResult {
  people: FoundPerson[];
  isSearching: boolean;
  hasFailed: boolean;
  retry: () => void;
}

const nobody: Answer = { text: '', people: [], hasFailed: false };
const debounceTime = 400;

/** Searches while the person types. Shows the last result until the next one arrives. */
export function usePeopleSearch(owner: string, typed: string): PeopleSearchResult {
  const text = typed.trim();
  const [answer, setAnswer] = useState(nobody);
  const [tries, setTries] = useState(0);

  useEffect(() => {
    if (!text) return;
    let isCurrent = true;
    const search = async () => {
      const found = await searchPeople(owner, text).catch((error) => {
        console.warn('[Contacts] Supabase user search failed:', error);
        return null;
      });
      if (isCurrent) setAnswer({ text, people: found ?? [], hasFailed: !found });
    };
    const timer = setTimeout(search, debounceTime);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [owner, text, tries]);

  return {
    people: text ? answer.people : [],
    isSearching: text !== '' && answer.text !== text,
    hasFailed: text !== '' && answer.hasFailed,
    retry: () => {
      setAnswer(nobody);
      setTries(tries + 1);
    },
  };
}
