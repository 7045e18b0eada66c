import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import { dayOf, typedDay } from '@/base/dates';
import { type Fields, firstText } from '@/base/fields';
import { inTitle } from '@/base/inWords';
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
import { formatAmount } from '../../records/money/formatAmount';
import { isUnverifiedBmReceipt } from '../../records/money/receipts';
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
  type DocumentKind,
  type DocumentSection,
  documentAmount,
  documentDate,
  documentStatusWord,
  documents,
  documentsLoader,
  matchesDocumentFilters,
  noFilters,
} from '../documents';
import { colorOfWord, outstandingOf, saysPaid } from '../states';
import { DocumentFilterView } from './DocumentFilterView';

interface ListedDocument {
  kind: DocumentKind;
  document: Fields;
}

const sections: readonly {
  value: DocumentSection;
  label: string;
  title: string;
  subtitle: string;
  empty: string;
  note: string;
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

const listed = (kind: DocumentKind, all: readonly Fields[]): ListedDocument[] =>
  all.map((document) => ({ kind, document }));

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

  const rows = useMemo(() => {
    const all = {
      proforma: listed('proforma', pis),
      official: listed('official', invoices),
      receipts: listed('receipt', receipts),
    };
    if (shown === 'overview') return recentOf(Object.values(all).flat());
    return all[shown].filter(({ kind, document }) =>
      matchesDocumentFilters(document, kind, filters),
    );
  }, [pis, invoices, receipts, shown, filters]);

  if (isFilterOpen) return <DocumentFilterView />;
  const isFiltered = JSON.stringify(filters) !== JSON.stringify(noFilters);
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
        <Summary pis={pis} invoices={invoices} receipts={receipts} />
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
  if (!rows.length) {
    return (
      <WorkspacePage padded={false}>
        {head}
        {status}
      </WorkspacePage>
    );
  }
  return (
    <SteadyList
      data={rows}
      keyExtractor={({ kind, document }) => `${kind} ${String(document.id)}`}
      renderItem={({ item, index }) => <DocumentRow {...item} isFirst={index === 0} />}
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
function recentOf(all: readonly ListedDocument[]): ListedDocument[] {
  const dated = all.map((one) => ({ one, date: documentDate(one.document) || 0 }));
  return dated
    .sort((a, b) => b.date - a.date)
    .slice(0, 6)
    .map(({ one }) => one);
}

interface SummaryProps {
  pis: readonly Fields[];
  invoices: readonly Fields[];
  receipts: readonly Fields[];
}

function Summary({ pis, invoices, receipts }: SummaryProps) {
  const isKnown = useIsKnown([proformasLoader, documentsLoader], pis, invoices, receipts);
  const inNaira = (all: readonly Fields[], amountOf: (document: Fields) => number) =>
    isKnown ? formatAmount(sumOf(all, amountOf)) : '—';
  const paid = invoices.filter((each) => saysPaid(documentStatusWord(each, 'official')));
  return (
    <>
      <SectionLabel>Financial Summary</SectionLabel>
      <Cells>
        <Cell large label="Outstanding" value={inNaira(pis, outstandingOf)} />
        <Cell
          large
          label="Collected"
          value={inNaira(receipts, (each) =>
            isUnverifiedBmReceipt(each) ? 0 : documentAmount(each, 'receipt'),
          )}
        />
        <Cell label="Proformas" value={isKnown ? pis.length : '—'} />
        <Cell label="Invoices Issued" value={isKnown ? invoices.length : '—'} />
      </Cells>
      <View style={styles.title}>
        <SectionLabel style={styles.fill}>Recent Activity</SectionLabel>
        {isKnown && (
          <Text variant="caption" color="mutedText">{`${paid.length} paid invoices`}</Text>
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

const numberNames: Record<DocumentKind, [fallback: string, ...names: string[]]> = {
  proforma: ['PI', 'piNo', 'proformaNo', 'id'],
  official: ['Invoice', 'invoiceNo', 'invoice_no', 'id'],
  receipt: ['Receipt', 'receiptNo', 'reference', 'id'],
};

function open(workspace: Workspace, { kind, document }: ListedDocument): void {
  const names = {
    proforma: 'proformaPreview',
    official: 'businessOfficialInvoiceDetail',
    receipt: 'businessReceiptDetail',
  } as const;
  frame.change(workspace, { [names[kind]]: document.id });
}

function DocumentRow({ kind, document, isFirst }: ListedDocument & { isFirst: boolean }) {
  const workspace = useWorkspace();
  const word = documentStatusWord(document, kind);
  const [fallback, ...names] = numberNames[kind];
  const order = firstText(document, 'orderSerialNo', 'orderId');
  const client = firstText(document, 'clientName') || 'Client';
  return (
    <ListRow
      separator={!isFirst}
      title={firstText(document, ...names) || fallback}
      note={order ? `${client} · ${order}` : client}
      leading={<IconTile icon={icons[kind]} tint="mauve" />}
      trailing={
        <View style={styles.amount}>
          <Text variant="label">
            {formatMoney(documentAmount(document, kind), firstText(document, 'currency') || 'NGN')}
          </Text>
          <Pill label={inTitle(word)} color={colorOfWord(word)} />
        </View>
      }
      onPress={() => open(workspace, { kind, document })}
    >
      <Text variant="caption" color="mutedText">
        {documentDate(document) ? typedDay(dayOf(documentDate(document))) : '—'}
      </Text>
    </ListRow>
  );
}

const styles = StyleSheet.create({
  head: { gap: spacing.snug, padding: spacing.gutter, paddingBottom: spacing.small },
  title: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  list: { paddingBottom: spacing.large },
  amount: { alignItems: 'flex-end', gap: spacing.tiny },
});
