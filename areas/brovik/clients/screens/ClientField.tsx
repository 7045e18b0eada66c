/*
 * A form field that shows the chosen client's name and opens a sheet with a searchable list of the
 * book. The parent owns the choice: it passes an id in and gets a whole client back, while only
 * the open state and the search text are kept here. Tapping a row closes the sheet, clears the
 * search and then reports the client.
 */
import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { files } from '@/platform/storage/files';
import { Avatar } from '@/ui/Avatar';
import { EmptyState } from '@/ui/EmptyState';
import { FieldButton } from '@/ui/forms/FieldButton';
import { RadioRow } from '@/ui/forms/Radio';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { spacing } from '@/ui/theme';
import type { BrovikClient } from '../../records/people/clients';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { clientBook } from '../book/clientBook';
import { findPeople } from '../book/people';

interface ClientFieldProps {
  label?: string;
  /** "" if nobody is chosen. */
  chosenId: string;
  /** Gets the client with account, phone number and measurements: take them all, or none. */
  onChoose: (client: BrovikClient) => void;
}

/** Chooses a client from the business's book. */
export function ClientField({ label = 'Client', chosenId, onChoose }: ClientFieldProps) {
  // The name on the button is looked up in this list by id on each render, so it follows changes
  // in the book. An id that isn't in the list, for example before the book has loaded, shows as
  // nobody chosen.
  const clients = useSlice(clientBook, (now) => now.clients);
  const [isOpen, setOpen] = useState(false);
  const [search, setSearch] = useState('');
  // Used for both ways out, dismissing the sheet and choosing a row. The search text belongs to
  // this component and not to the sheet's content, so it has to be cleared here or the next
  // opening would start with the old filter.
  const close = () => {
    setOpen(false);
    setSearch('');
  };
  return (
    <>
      <FieldButton
        label={label}
        icon="person-outline"
        placeholder="Select client"
        value={clients.find(({ id }) => id === chosenId)?.fullName ?? ''}
        onPress={() => setOpen(true)}
      />
      <Sheet visible={isOpen} title="Select Client" scrolls={false} padded={false} onClose={close}>
        <FlatList
          data={findPeople(clients, search)}
          keyExtractor={({ id }) => id}
          keyboardShouldPersistTaps="handled"
          accessibilityRole="radiogroup"
          ListHeaderComponent={
            <SearchField
              value={search}
              onChangeText={setSearch}
              placeholder="Search by name or phone..."
            />
          }
          ListHeaderComponentStyle={styles.search}
          ListEmptyComponent={
            <EmptyState
              icon="people-outline"
              title={clients.length ? 'Nobody found' : 'No clients yet'}
              note={clients.length ? undefined : 'Add your first client under C/C.'}
            />
          }
          renderItem={({ item, index }) => (
            <RadioRow
              separator={index > 0}
              isChosen={item.id === chosenId}
              title={item.fullName}
              note={groupNumber(item.phone) || 'No phone'}
              leading={
                <Avatar
                  name={item.fullName}
                  uri={files.sourceOf(item.image)}
                  seed={item.clientUid || item.id}
                  size={40}
                />
              }
              onPress={() => {
                // Closing comes first, so the sheet is told to close and the search is cleared
                // even if the parent's handler throws.
                close();
                onChoose(item);
              }}
            />
          )}
          contentContainerStyle={styles.list}
        />
      </Sheet>
    </>
  );
}

const styles = StyleSheet.create({
  search: { paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
  list: { paddingBottom: spacing.large },
});
