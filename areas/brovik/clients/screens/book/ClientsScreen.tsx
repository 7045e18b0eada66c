/*
 * Lists the clients and linked colleagues of the business, with search, filter chips and totals,
 * and gives way to the client form while that is open. The book and the colleagues come from two
 * slices and are merged into one list of people, which is then searched and filtered. Search and
 * filter are kept in the clientBook slice. Tapping a row sets clientDetail in the frame, which
 * other code can open the detail from.
 */
import { RefreshControl, StyleSheet, View } from 'react-native';

import { counted } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { dragDismissal } from '@/ui/dragDismissal';
import type { EmptyStateProps } from '@/ui/EmptyState';
import { FilterChips } from '@/ui/FilterChips';
import { IconButton } from '@/ui/IconButton';
import { SearchField } from '@/ui/SearchField';
import { SectionLabel } from '@/ui/SectionLabel';
import { SpokenCount } from '@/ui/SpokenCount';
import { SteadyList } from '@/ui/SteadyList';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { usePull } from '@/ui/usePull';
import { frame } from '../../../workspace/frame';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { useIsKnown } from '../../../workspace/screens/useIsKnown';
import { useListPlace } from '../../../workspace/screens/useListPlace';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { clientBook, clientBookLoader } from '../../book/clientBook';
import { addFoundNobody, clientForm, openNewClient } from '../../book/clientForm';
import { linkedBusinesses, linkedBusinessesLoader } from '../../book/colleagues';
import { findPeople, isColleague, isMeasured, type Person, peopleOf } from '../../book/people';
import { useClientRecords } from '../useClientRecords';
import { ClientForm } from './ClientForm';
import { PendingHandshakes } from './PendingHandshakes';
import { PersonRow } from './PersonRow';

/**
 * The keys serve three purposes: chip labels, the value stored as the filter, and the order of the
 * chips. Two of them, 'All' and 'Colleagues', are also compared by name further down, so renaming
 * one means changing those places too.
 */
const filters: Record<string, (person: Person) => boolean> = {
  All: () => true,
  Clients: (person) => !isColleague(person),
  // A colleague marked as VIP is left out, which keeps this a subset of Clients. The choice of
  // empty text relies on that.
  VIP: (person) => !isColleague(person) && person.isVip,
  Colleagues: isColleague,
};

/**
 * Only isOpen is selected, so typing in the form doesn't concern this component. Opening the form
 * unmounts the list.
 */
export const ClientsScreen = () =>
  useSlice(clientForm, (now) => now.isOpen) ? <ClientForm /> : <People />;

function People() {
  const workspace = useWorkspace();
  const colors = useColors();
  // Search and filter come from the slice and not from local state, so they are still there when
  // the list is mounted again after the form closes.
  const { clients: book, search, filter } = useSlice(clientBook, (now) => now);
  const colleagues = useSlice(linkedBusinesses, (now) => now.businessColleagues);
  const records = useClientRecords();
  const pull = usePull(workspace.refresh);

  const people = peopleOf(book, colleagues);
  // Taken from all people, before search and filter, so the totals in the header don't change with
  // what is shown.
  const clients = people.filter((person) => !isColleague(person));
  // Names both loaders because the list mixes both sources. Until it is true, the header says that
  // nothing is loaded yet instead of giving totals that could be too low.
  const isKnown = useIsKnown([clientBookLoader, linkedBusinessesLoader], book, colleagues);
  const showsColleagues = filter === 'Colleagues';
  // The search narrows first, then the filter. A stored filter name that isn't among the keys
  // matches nobody, as the optional call gives undefined.
  const shown = findPeople(people, search).filter((person) => filters[filter]?.(person));
  const { initialScrollIndex, keepPlace } = useListPlace(shown);
  // Counts orders per client in one pass instead of searching the records for each row. Two orders
  // for client A, another kind of record for B and an order without a client give A 2; B has no
  // entry and its row falls back to 0.
  const jobs = new Map<string, number>();
  for (const { type, clientId } of records) {
    if (type === 'Order' && clientId) jobs.set(clientId, (jobs.get(clientId) ?? 0) + 1);
  }

  // Offers to add the person searched for. A search of blanks alone gets no button. The label
  // shows the trimmed text, while addFoundNobody receives it as typed.
  const nobodyFound: EmptyStateProps = {
    icon: 'search-outline',
    title: 'Nobody found',
    children: search.trim() !== '' && (
      <Button
        compact
        icon="person-add-outline"
        label={`Add ${search.trim()}`}
        onPress={() => addFoundNobody(workspace, search)}
      />
    ),
  };

  // Chosen for an empty list without a search. If there are clients, All and Clients can't be
  // empty, so only VIP is left and noVips fits. With no clients at all, noClients is shown, under
  // VIP too.
  const nobodyYet = showsColleagues ? noColleagues : clients.length ? noVips : noClients;

  // An element, not a component defined in here: that would be a new type on each render, and the
  // search field would be remounted and lose focus while typing. For one person the label drops a
  // final s, so 'Clients' becomes 'Client', while 'VIP' stays the same.
  const header = (
    <View style={styles.header}>
      {/* Leaves the room above the keyboard to what is found. */}
      {search === '' && (
        <>
          <View style={styles.title}>
            <View style={styles.fill}>
              <Text variant="title">Clients & Colleagues</Text>
              <Text variant="note" color="mutedText">
                Your fashion client book
              </Text>
            </View>
            <IconButton
              icon="add"
              label="Add client"
              color="onAccent"
              onPress={() => openNewClient(workspace)}
              style={{ backgroundColor: colors.accent }}
            />
          </View>
          <PendingHandshakes />
          <Text variant="note" color="softText">
            {isKnown
              ? `Clients ${clients.length} · Colleagues ${people.length - clients.length} · Measured ${clients.filter(isMeasured).length}`
              : 'Not loaded yet'}
          </Text>
        </>
      )}
      <SearchField
        value={search}
        onChangeText={(text) => clientBook.change(workspace, { search: text })}
        placeholder="Search by name or phone..."
      />
      <SpokenCount query={search} count={shown.length} />
      <FilterChips
        filters={Object.keys(filters).map((name) => ({ value: name, label: name }))}
        chosen={filter}
        onChoose={(name) => clientBook.change(workspace, { filter: name })}
      />
      {isKnown && (
        <SectionLabel>
          {filter === 'All'
            ? counted(shown.length, 'Person', 'People')
            : counted(shown.length, filter.replace(/s$/, ''), filter)}
        </SectionLabel>
      )}
    </View>
  );

  return (
    <SteadyList
      data={shown}
      initialScrollIndex={initialScrollIndex}
      keyExtractor={({ id }) => id}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={dragDismissal}
      refreshControl={<RefreshControl {...pull} />}
      ListHeaderComponent={
        <>
          {header}
          <RecordsStatus
            loader={showsColleagues ? linkedBusinessesLoader : clientBookLoader}
            records={people}
            shown={shown.length}
            empty={search ? nobodyFound : nobodyYet}
          />
        </>
      }
      renderItem={({ item, index }) => (
        <PersonRow
          person={item}
          jobs={jobs.get(item.id) ?? 0}
          hasLine={index > 0}
          onOpen={() => {
            // Notes the row before the detail is requested, so that useListPlace can give a
            // starting index for it when the list is built again.
            keepPlace(item.id);
            frame.change(workspace, { clientDetail: item.id });
          }}
        />
      )}
      contentContainerStyle={styles.content}
    />
  );
}

const noColleagues: EmptyStateProps = {
  icon: 'people-outline',
  title: 'No colleagues yet',
  note: 'Registered T/B businesses appear here as Business Colleagues after a B2B handshake becomes active.',
};

const noClients: EmptyStateProps = {
  icon: 'people-outline',
  title: 'No clients yet',
  note: 'Tap the + button to add your first client',
};

const noVips: EmptyStateProps = {
  icon: 'people-outline',
  title: 'No VIP clients yet',
  note: 'A client’s profile has a switch for it.',
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { gap: 14, paddingHorizontal: spacing.gutter, paddingTop: spacing.medium },
  title: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  content: { paddingBottom: spacing.large },
});
