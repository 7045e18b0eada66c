/*
 * Draws the filter form for the business's documents without any state of its own: it reads the
 * section and the filters from the documents slice and writes a choice back the moment it is made.
 * InvoicesScreen shows this view in place of its list while documentFilterOpen is set, and filters
 * by the same values. Closing therefore has nothing to save, and the back button and the footer
 * button both just clear that flag.
 */
import { type PropsWithChildren } from 'react';
import { StyleSheet } from 'react-native';

import { inTitle } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { MoneyField } from '@/ui/forms/MoneyField';
import { RadioGroup } from '@/ui/forms/Radio';
import { PageFooter } from '@/ui/PageFooter';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SearchField } from '@/ui/SearchField';
import { SectionLabel } from '@/ui/SectionLabel';
import { spacing } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  type DocumentFilters,
  type DocumentPeriod,
  type DocumentSection,
  documents,
  noFilters,
} from '../documents';

/**
 * The section stands apart from the filters, so Reset leaves it alone. The overview is labelled
 * All here, and InvoicesScreen doesn't apply the filters to it.
 */
const types: readonly [DocumentSection, string][] = [
  ['overview', 'All'],
  ['proforma', 'Proformas'],
  ['official', 'Invoices'],
  ['receipts', 'Receipts'],
];

/**
 * Stored as written here, while inTitle changes just the chip's text. Renaming a word therefore
 * changes what matchesDocumentFilters is given.
 */
const statuses = ['all', 'draft', 'sent', 'viewed', 'unpaid', 'partial', 'paid', 'overdue'];

const periods: readonly [DocumentPeriod, string][] = [
  ['all', 'All Time'],
  ['this_month', 'This Month'],
  ['last_month', 'Last Month'],
  ['three_months', 'Last 3 Months'],
];

/** Every choice takes effect at once. */
export function DocumentFilterView() {
  const workspace = useWorkspace();
  const section = useSlice(documents, (now) => now.documentSection);
  // min and max stay the text that MoneyField hands back. Nothing is parsed here, so a half-typed
  // amount can sit in the slice.
  const { search, status, period, min, max } = useSlice(documents, (now) => now.filters);
  // Merges a change into the filters as they are at that moment, so setting the status keeps the
  // search and the amounts. Without the spread the other fields would be lost. Reset passes
  // noFilters, whose values replace the current ones.
  const choose = (change: Partial<DocumentFilters>) =>
    documents.change(workspace, (now) => ({ filters: { ...now.filters, ...change } }));
  const close = () => documents.change(workspace, { documentFilterOpen: false });
  return (
    <Screen
      aboveTabs
      header={
        <ScreenHeader title="Filter Invoices" onBack={close}>
          <Button compact kind="link" label="Reset" onPress={() => choose(noFilters)} />
        </ScreenHeader>
      }
      footer={
        <PageFooter>
          <Button label="Apply Filters" onPress={close} />
        </PageFooter>
      }
    >
      <Group title="Document Type">
        {types.map(([documentSection, label]) => (
          <Chip
            key={label}
            label={label}
            selected={section === documentSection}
            onPress={() => documents.change(workspace, { documentSection })}
          />
        ))}
      </Group>
      <Group title="Status">
        {statuses.map((word) => (
          <Chip
            key={word}
            label={inTitle(word)}
            selected={status === word}
            onPress={() => choose({ status: word })}
          />
        ))}
      </Group>
      <Group title="Date Range">
        {periods.map(([value, label]) => (
          <Chip
            key={value}
            label={label}
            selected={period === value}
            onPress={() => choose({ period: value })}
          />
        ))}
      </Group>
      <SectionLabel>Client or Document</SectionLabel>
      <SearchField
        placeholder="Search client name, order, reference..."
        value={search}
        onChangeText={(text) => choose({ search: text })}
      />
      <SectionLabel>Amount Range</SectionLabel>
      <MoneyField label="Min Amount" value={min} onChangeText={(text) => choose({ min: text })} />
      <MoneyField label="Max Amount" value={max} onChangeText={(text) => choose({ max: text })} />
    </Screen>
  );
}

/**
 * The chips of a group exclude one another, hence the RadioGroup around them. The visible title
 * doubles as the group's accessibility label.
 */
const Group = ({ title, children }: PropsWithChildren<{ title: string }>) => (
  <>
    <SectionLabel>{title}</SectionLabel>
    <RadioGroup accessibilityLabel={title} style={styles.chips}>
      {children}
    </RadioGroup>
  </>
);

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
