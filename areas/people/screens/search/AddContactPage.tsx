import { useState } from 'react';

import type { FoundPerson } from '../../contacts/contactRecords';
import type { ContactsSession } from '../contactsSession';
import { Page } from '../Page';
import { PeopleSearch } from './PeopleSearch';
import { RequestForm } from './RequestForm';
import { usePeopleSearch } from './usePeopleSearch';

interface AddContactPageProps {
  session: ContactsSession;
  onClose: () => void;
}

export function AddContactPage({ session, onClose }: AddContactPageProps) {
  const [text, setText] = useState('');
  const search = usePeopleSearch(session.owner, text);
  const [person, setPerson] = useState<FoundPerson | null>(null);
  const [note, setNote] = useState('');
  if (person) {
    return (
      <Page title="Send Request" onBack={() => setPerson(null)}>
        <RequestForm
          session={session}
          person={person}
          note={note}
          onWrite={setNote}
          onSent={onClose}
        />
      </Page>
    );
  }
  return (
    <Page title="Find a Contact" onBack={onClose} scrolls={false}>
      <PeopleSearch text={text} search={search} onType={setText} onChoose={setPerson} />
    </Page>
  );
}
