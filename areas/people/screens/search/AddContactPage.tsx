/*
 * Leads from finding a person to sending them a request. Choosing somebody puts the request page
 * in place of the search; going back clears the choice, and a sent request closes the whole page.
 */
import { useState } from 'react';

import type { FoundPerson } from '../../contacts/contactRecords';
import type { ContactsSession } from '../contactsSession';
import { Page } from '../Page';
import { PeopleSearch } from './PeopleSearch';
import { RequestPage } from './RequestPage';
import { usePeopleSearch } from './usePeopleSearch';

interface AddContactPageProps {
  session: ContactsSession;
  onClose: () => void;
}

export function AddContactPage({ session, onClose }: AddContactPageProps) {
  // The text and the search are held here, above both pages, so they're still there when the user
  // comes back from the request page.
  const [text, setText] = useState('');
  const search = usePeopleSearch(session.owner, text);
  const [person, setPerson] = useState<FoundPerson | null>(null);
  if (person) {
    const back = () => setPerson(null);
    return <RequestPage session={session} person={person} onBack={back} onSent={onClose} />;
  }
  return (
    <Page title="Find a Contact" onBack={onClose} scrolls={false}>
      <PeopleSearch text={text} search={search} onType={setText} onChoose={setPerson} />
    </Page>
  );
}
