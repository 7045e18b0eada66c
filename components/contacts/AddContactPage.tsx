/*
 * Switches between a search for people and the request form, depending on whether somebody has
 * been chosen. Going back from the form only forgets the person. The typed text is kept here,
 * above both pages, so it is still there when the search is mounted again.
 */
import { useState } from 'react';

import type { FoundPerson } from '@/lib/contacts/contactRequests';
import type { ContactsSession } from './contactsSession';
import { Page } from './Page';
import { PeopleSearch } from './PeopleSearch';
import { RequestForm } from './RequestForm';

interface AddContactPageProps {
  session: ContactsSession;
  onClose: () => void;
}

/** Finds somebody and asks that person to become a contact. */
export function AddContactPage({ session, onClose }: AddContactPageProps) {
  const [text, setText] = useState('');
  const [person, setPerson] = useState<FoundPerson | null>(null);
  if (person) {
    return (
      <Page title="Send Request" onBack={() => setPerson(null)}>
        <RequestForm session={session} person={person} onSent={onClose} />
      </Page>
    );
  }
  return (
    <Page title="Find a Contact" onBack={onClose} scrolls={false}>
      <PeopleSearch owner={session.owner} text={text} onType={setText} onChoose={setPerson} />
    </Page>
  );
}
