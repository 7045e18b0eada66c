/*
 * Shows a button with the chosen client's name and, on a press, a sheet to search the client book.
 * ClientField keeps nothing but whether the sheet is open; the choice itself lives with the
 * caller, comes in as client and goes back through onPick. Inside the sheet, Clients loads the
 * book, filters it by the typed text and also offers that text as a new name. Either kind of
 * choice runs through the same callback, which closes the sheet first.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { createList } from '@/store/list';
import { FieldButton } from '@/ui/forms/FieldButton';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { ListStatus } from '@/ui/ListStatus';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { spacing } from '@/ui/theme';
import { type BrovikClient, listBrovikClients } from '../../../records/people/clients';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';

/** Somebody who has a garment made. Without an id they aren't in the client book. */
export interface PickedClient {
  id: string;
  /** The account of a client who uses Orvanta. */
  uid: string;
  name: string;
  /**
   * Comes from the book's entry, and is empty for a name that was just typed.
   */
  phone: string;
}

interface ClientFieldProps {
  client: PickedClient;
  onPick: (client: PickedClient) => void;
  disabled?: boolean;
}

/** Chooses a client from the book, or takes the name of somebody new. */
export function ClientField({ client, onPick, disabled }: ClientFieldProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <FieldButton
        label="Select Client"
        value={client.name}
        placeholder="Search or select a client..."
        disabled={disabled}
        onPress={() => setOpen(true)}
      />
      <Sheet visible={isOpen} title="Select Client" padded={false} onClose={() => setOpen(false)}>
        <Clients
          client={client}
          onPick={(picked) => {
            setOpen(false);
            onPick(picked);
          }}
        />
      </Sheet>
    </>
  );
}

/**
 * The text has to be in lower case already, since just the row's words are lowered here: 'Bo'
 * would find nothing, while 'bo' finds 'Bola'. An empty text matches every row, so the whole book
 * shows before anything is typed.
 */
const matches = ({ fullName, phone, type }: BrovikClient, text: string) =>
  [fullName, phone, type].some((words) => words.toLowerCase().includes(text));

function Clients({ client, onPick }: ClientFieldProps) {
  const { me } = useWorkspace();
  const [search, setSearch] = useState('');
  // The initializer runs once per mount, so typing in the search keeps the same list instead of
  // creating a new one on each render.
  const [list] = useState(() =>
    createList({ failure: 'Your clients could not be loaded.', load: () => listBrovikClients(me) }),
  );
  useEffect(() => list.open(), [list]);
  const { rows } = useStore(list.store);
  // Spaces around the text count neither for the search nor for a new name, and spaces alone offer
  // no new person.
  const name = search.trim();
  const found = rows.filter((row) => matches(row, name.toLowerCase()));
  return (
    <>
      <View style={styles.search}>
        <SearchField
          autoFocus
          autoCapitalize="words"
          value={search}
          placeholder="Search clients..."
          onChangeText={setSearch}
        />
      </View>
      {name !== '' && (
        <ListRow
          title={`Use “${name}”`}
          note="Somebody who isn’t in your client book"
          leading={<Icon name="person-add-outline" color="accent" />}
          onPress={() => onPick({ id: '', uid: '', name, phone: '' })}
        />
      )}
      <ListStatus
        list={list}
        shown={found.length}
        empty={{
          icon: 'people-outline',
          title: 'No clients found',
          note: 'Type a name to take a job for somebody new.',
        }}
      />
      {found.map(({ id, fullName, phone, clientUid }) => (
        <ListRow
          key={id}
          separator
          title={fullName}
          note={phone}
          trailing={id === client.id && <Icon name="checkmark" color="accent" />}
          onPress={() => onPick({ id, uid: clientUid, name: fullName, phone })}
        />
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  search: { paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
});
