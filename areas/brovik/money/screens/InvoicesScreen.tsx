/*
 * Lists the proformas, official invoices and receipts of a business, with a summary and the latest
 * documents on the overview. Records from the proformas and documents slices pass through
 * documentOf into one common shape, so one filter, one sort and one row component serve the three
 * kinds. The chosen section, the filters and the flag for the filter view live in the documents
 * slice, shared with DocumentFilterView. Pressing a row writes its id into the workspace frame.
 * The summary's totals are taken from the full lists, not from the rows on show.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import type { WalletReceipt } from '@/areas/wallet/receipts';
import { dayOf, typedDay } from '@/base/dates';
import type { Fields } from '@/base/fields';
import { counted, inTitle } from '@/base/inWords';
import { useHour } from '@/server/useHour';
import { FilterChips } from '@/ui/FilterChips';
import type { IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Cell, Cells } from '@/ui/records/Cells';
import { Pill } from '@/ui/records/Pill';
import { SearchField } from '@/ui/SearchField';
import { SectionLabel } from '@/ui/SectionLabel';
import { SteadyList } from '@/ui/SteadyList';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { proformas, proformasLoader } from '../../orders/proformas';
import {
  type BusinessDocument,
  type DocumentKind,
  documentOf,
} from '../../records/money/documents';
import { formatAmount } from '../../records/money/formatAmount';
import type { BrovikProformaInvoice } from '../../records/money/invoices';
import { collectedIn } from '../../records/money/receipts';
import { sumOf } from '../../records/money/sumOf';
import { frame, openTab } from '../../workspace/frame';
import type { Loader } from '../../workspace/jobs';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import type { Workspace } from '../../workspace/workspace.types';
import { formatMoney } from '../amounts';
import {
  type DocumentSection,
  documentStatusWord,
  documents,
  documentsLoader,
  matchesDocumentFilters,
  noFilters,
} from '../documents';
import { colorOfWord, outstandingOf, paidOutsideCofra, saysPaid } from '../states';
import { DocumentFilterView } from './DocumentFilterView';

/**
 * One entry per section, in the order of the chips. The overview must stay first, as the first
 * entry is the fallback when the chosen section isn't found.
 */
const sections: readonly {
  value: DocumentSection;
  label: string;
  title: string;
  subtitle: string;
  empty: string;
  note: string;
  /**
   * The loaders that the section's rows depend on. The overview mixes all three kinds, so it names
   * both.
   */
  loaders: readonly Loader[];
}[] = [
  {
    value: 'overview',
    label: 'Overview',
    title: 'Invoice Center',
    subtitle: 'Manage proformas, invoices and receipts for your tailoring business.',
    empty: 'No documents yet',
    note: 'Opening an order makes its invoice.',
    loaders: [proformasLoader, documentsLoader],
  },
  {
    value: 'proforma',
    label: 'Proformas',
    title: 'Proformas',
    subtitle: 'Manage all proforma invoices generated from your orders.',
    empty: 'No Proformas',
    note: 'Proformas generated from opened T/B orders will appear here.',
    loaders: [proformasLoader],
  },
  {
    value: 'official',
    label: 'Invoices',
    title: 'Official Invoices',
    subtitle: 'View and manage your official invoices.',
    empty: 'No Official Invoices',
    note: 'Official T/B invoices will appear here after they are generated.',
    loaders: [documentsLoader],
  },
  {
    value: 'receipts',
    label: 'Receipts',
    title: 'Receipts',
    subtitle: 'View all payment receipts.',
    empty: 'No Receipts',
    note: 'Cofra payment evidence belonging to this T/B will appear here.',
    loaders: [documentsLoader],
  },
];

const listed = (kind: DocumentKind, all: readonly Fields[]) =>
  all.map((record) => documentOf(kind, record));

/** Everything about money that the business has issued. */
export function InvoicesScreen() {
  const workspace = useWorkspace();
  const isFilterOpen = useSlice(documents, (now) => now.documentFilterOpen);
  const shown = useSlice(documents, (now) => now.documentSection);
  const filters = useSlice(documents, (now) => now.filters);
  const pis = useSlice(proformas, (now) => now.businessProformas);
  const invoices = useSlice(documents, (now) => now.businessOfficialInvoices);
  const receipts = useSlice(documents, (now) => now.businessReceipts);
  const section = sections.find(({ value }) => value === shown) ?? sections[0]!;
  // Handed to matchesDocumentFilters and listed as a dependency of the rows, so they are worked
  // out again when it changes and not just when the filters do.
  const hour = useHour();

  // The keys match the section names, which all[shown] relies on, while the kind for receipts is
  // the singular "receipt". Memoized because the conversion covers whole lists and needn't run
  // again for a keystroke in the search field.
  const all = useMemo(
    () => ({
      proforma: listed('proforma', pis),
      official: listed('official', invoices),
      receipts: listed('receipt', receipts),
    }),
    [pis, invoices, receipts],
  );
  // The overview ignores the filters and takes the six newest of all kinds together, so of nine
  // documents the three that sort last stay out. The other sections filter their own list and keep
  // its order.
  const rows = useMemo(
    () =>
      shown === 'overview'
        ? recentOf(Object.values(all).flat())
        : all[shown].filter((document) => matchesDocumentFilters(document, filters, hour)),
    [all, shown, filters, hour],
  );

  // Stands after the hooks, which React needs in the same order whether the filter view is open or
  // not.
  if (isFilterOpen) return <DocumentFilterView />;
  // Compares as text, which works as long as both objects list their keys in the same order.
  // Updates spread the old filters first, and overwriting a field keeps its place, so setting a
  // filter back by hand counts as unfiltered again.
  const isFiltered = JSON.stringify(filters) !== JSON.stringify(noFilters);
  // Shared by both layouts below, with and without rows. The search field writes the same
  // filters.search as the filter view, so text typed here shows up there.
  const head = (
    <View style={styles.head}>
      <View style={styles.title}>
        <View style={styles.fill}>
          <Text variant="title">{section.title}</Text>
          <Text variant="note" color="mutedText">
            {section.subtitle}
          </Text>
        </View>
        {shown === 'overview' ? (
          <IconButton
            icon="add"
            label="New order"
            onPress={() => openTab(workspace, 'businessOrders')}
          />
        ) : (
          <IconButton icon="refresh" label="Refresh" onPress={() => void workspace.refresh()} />
        )}
      </View>
      <FilterChips
        filters={sections}
        chosen={shown}
        onChoose={(documentSection) => documents.change(workspace, { documentSection })}
      />
      {shown === 'overview' ? (
        <Summary pis={pis} invoices={all.official} receipts={receipts} />
      ) : (
        <View style={styles.title}>
          <View style={styles.fill}>
            <SearchField
              placeholder="Search document, client, amount..."
              value={filters.search}
              onChangeText={(search) =>
                documents.change(workspace, (now) => ({ filters: { ...now.filters, search } }))
              }
            />
          </View>
          <IconButton
            icon={isFiltered ? 'funnel' : 'funnel-outline'}
            color={isFiltered ? 'accent' : 'softText'}
            label="Filter"
            onPress={() => documents.change(workspace, { documentFilterOpen: true })}
          />
        </View>
      )}
    </View>
  );

  const status = (
    <RecordsStatus
      loader={section.loaders}
      records={rows}
      empty={{
        icon: 'receipt-outline',
        title: isFiltered ? 'Nothing matches' : section.empty,
        note: isFiltered ? 'Change the search or the filters.' : section.note,
      }}
    />
  );
  // Without rows there is no list, just a page with the same head and status. The page's padding
  // is off because head brings its own.
  if (!rows.length) {
    return (
      <WorkspacePage padded={false}>
        {head}
        {status}
      </WorkspacePage>
    );
  }
  // The key joins kind and id, since the overview mixes kinds whose ids might coincide: "proforma
  // 7" and "receipt 7" stay apart. With keyboardShouldPersistTaps set to "handled", a tap on a row
  // counts while the search keyboard is up instead of being spent on closing it.
  return (
    <SteadyList
      data={rows}
      keyExtractor={({ kind, id }) => `${kind} ${id}`}
      renderItem={({ item, index }) => <DocumentRow document={item} isFirst={index === 0} />}
      ListHeaderComponent={
        <>
          {head}
          {status}
        </>
      }
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={styles.list}
    />
  );
}

/** Those without a date come last. */
const recentOf = (all: readonly BusinessDocument[]): BusinessDocument[] =>
  [...all].sort((a, b) => (b.date || 0) - (a.date || 0)).slice(0, 6);

interface SummaryProps {
  pis: readonly BrovikProformaInvoice[];
  /**
   * Already in the common shape, which documentStatusWord takes, while the other two lists stay as
   * records for the sums that read them.
   */
  invoices: readonly BusinessDocument[];
  receipts: readonly WalletReceipt[];
}

function Summary({ pis, invoices, receipts }: SummaryProps) {
  // Until the records are known their figures show as a dash, because a 0 would claim that nothing
  // is owed.
  const areProformasKnown = useIsKnown([proformasLoader], pis);
  const areIssuedKnown = useIsKnown([documentsLoader], invoices);
  // Counted over all official invoices, so it can exceed the six rows listed beneath it.
  const paid = invoices.filter((each) => saysPaid(documentStatusWord(each)));
  // Adds what collectedIn reads from the receipts to what paidOutsideCofra reads from the
  // proformas: 30,000 and 5,000 give 35,000. The cell waits for both loaders, as one part alone
  // would pass for the whole.
  const collected = sumOf(receipts, collectedIn) + sumOf(pis, paidOutsideCofra);
  return (
    <>
      <SectionLabel>Financial Summary</SectionLabel>
      <Cells>
        <Cell
          large
          label="Outstanding"
          value={areProformasKnown ? formatAmount(sumOf(pis, outstandingOf)) : '—'}
        />
        <Cell
          large
          label="Collected"
          value={areProformasKnown && areIssuedKnown ? formatAmount(collected) : '—'}
        />
        <Cell label="Proformas" value={areProformasKnown ? pis.length : '—'} />
        <Cell label="Invoices Issued" value={areIssuedKnown ? invoices.length : '—'} />
      </Cells>
      <View style={styles.title}>
        <SectionLabel style={styles.fill}>Recent Activity</SectionLabel>
        {areIssuedKnown && (
          <Text variant="caption" color="mutedText">
            {counted(paid.length, 'paid invoice')}
          </Text>
        )}
      </View>
    </>
  );
}

const icons: Record<DocumentKind, IconName> = {
  proforma: 'document-text-outline',
  official: 'receipt-outline',
  receipt: 'checkmark-done-outline',
};

/**
 * Opens a document by writing its id under the frame key for its kind. The const assertion keeps
 * the names as literals, so the type checker knows them one by one. A new kind needs an entry here
 * and in icons.
 */
function open(workspace: Workspace, { kind, id }: BusinessDocument): void {
  const names = {
    proforma: 'proformaPreview',
    official: 'businessOfficialInvoiceDetail',
    receipt: 'businessReceiptDetail',
  } as const;
  frame.change(workspace, { [names[kind]]: id });
}

function DocumentRow({ document, isFirst }: { document: BusinessDocument; isFirst: boolean }) {
  const workspace = useWorkspace();
  // A missing or zero date shows as a dash in the row, in keeping with recentOf, which sorts such
  // documents last.
  const { kind, number, clientName, orderNo, amount, currency, date } = document;
  // One word drives both the pill's text and its color. Summary judges paid invoices by the same
  // function, so the count and the rows agree.
  const word = documentStatusWord(document);
  return (
    <ListRow
      separator={!isFirst}
      title={number}
      note={orderNo ? `${clientName} · ${orderNo}` : clientName}
      shortNote={false}
      leading={<IconTile icon={icons[kind]} tint="mauve" />}
      trailing={
        <View style={styles.amount}>
          <Text variant="label">{formatMoney(amount, currency)}</Text>
          <Pill label={inTitle(word)} color={colorOfWord(word)} />
        </View>
      }
      onPress={() => open(workspace, document)}
    >
      <Text variant="caption" color="mutedText">
        {date ? typedDay(dayOf(date)) : '—'}
      </Text>
    </ListRow>
  );
}

const styles = StyleSheet.create({
  head: {
    gap: spacing.snug,
    paddingTop: spacing.medium,
    paddingHorizontal: spacing.gutter,
    paddingBottom: spacing.small,
  },
  title: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  list: { paddingBottom: spacing.large },
  amount: { alignItems: 'flex-end', marginLeft: 'auto', gap: spacing.tiny },
});
