/*
 * Searches once the typing has paused for 400 ms, and keeps each answer together with the text it
 * belongs to. Comparing that text with the typed one tells whether a search is still under way.
 */
import { useEffect, useState } from 'react';

import { type FoundPerson, searchPeople } from '@/lib/contacts/contactRequests';

interface SearchResult {
  text: string;
  people: FoundPerson[];
  hasFailed: boolean;
}

const nobody: SearchResult = { text: '', people: [], hasFailed: false };
const typingPause = 400;

/** The people who fit the text, as of the latest answer; that may be for an earlier text. */
export function usePeopleSearch(owner: string, typed: string) {
  const text = typed.trim();
  const [result, setResult] = useState(nobody);
  const [tries, setTries] = useState(0);

  useEffect(() => {
    if (!text) return;
    // Clearing the timer cannot stop a request already sent, so this drops an answer that comes
    // too late.
    let isCurrent = true;
    const search = async () => {
      const found = await searchPeople(owner, text).catch((error) => {
        console.warn('[Contacts] Supabase user search failed:', error);
        return null;
      });
      if (isCurrent) setResult({ text, people: found ?? [], hasFailed: !found });
    };
    const timer = setTimeout(search, typingPause);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [owner, text, tries]);

  return {
    people: text ? result.people : [],
    isSearching: text !== '' && result.text !== text,
    hasFailed: text !== '' && result.hasFailed,
    // The text stays the same, so only the changed count runs the effect again.
    retry: () => {
      setResult(nobody);
      setTries(tries + 1);
    },
  };
}
