/*
 * Shows the business's figures for a chosen period, one section at a time. The chosen period and
 * section live in the `reports` slice, so the two selectors write there and the screen renders
 * again from it. Orders, proformas and receipts come from their own slices and go through
 * `reportOf`, whose result is handed to the component that `reportSections` holds for the section.
 * Until the lists that the section needs are known, `RecordsStatus` stands in its place.
 */
import { useMemo } from 'react';
import { View } from 'react-native';

import { useHour } from '@/server/useHour';
import { FilterChips } from '@/ui/FilterChips';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { documents, documentsLoader } from '../../money/documents';
import { orders, ordersLoader } from '../../orders/orders';
import { proformas, proformasLoader } from '../../orders/proformas';
import { sublets, subletsLoader } from '../../partners/sublets';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { type ReportPeriod, type ReportSection, reportOf, reports } from '../reports';
import { reportSections } from './ReportSections';

const periods: { value: ReportPeriod; label: string }[] = [
  { value: 'this_month', label: 'This Month' },
  { value: 'three_months', label: '3 Months' },
  { value: 'this_year', label: 'This Year' },
  { value: 'all_time', label: 'All Time' },
];

const sections: readonly { value: ReportSection; label: string }[] = [
  { value: 'overview', label: 'Overview' },
  { value: 'financial', label: 'Financial' },
  { value: 'production', label: 'Production' },
  { value: 'clients', label: 'Clients' },
  { value: 'sublet', label: 'Sublet' },
];

/** How the business does: what came in, what is open, and who brings it. */
export function ReportsScreen() {
  const workspace = useWorkspace();
  const period = useSlice(reports, (now) => now.reportPeriod);
  const section = useSlice(reports, (now) => now.reportSection);
  const jobs = useSlice(orders, (now) => now.orders);
  const receipts = useSlice(documents, (now) => now.businessReceipts);
  const pis = useSlice(proformas, (now) => now.businessProformas);
  const given = useSlice(sublets, (now) => now.sublets);
  // `setHours` returns milliseconds, not a `Date`. The number stays equal from hour to hour of one
  // local day, so the memo below recalculates at a new day and not at each new hour; a `Date`
  // object would differ on every render.
  const endOfToday = new Date(useHour()).setHours(23, 59, 59, 999);
  const report = useMemo(
    () => reportOf({ orders: jobs, proformas: pis, receipts }, period, endOfToday),
    [jobs, pis, receipts, period, endOfToday],
  );
  // The sublet section waits for sublets alone, the others for all three lists, even if they show
  // only some of them.
  const loaders =
    section === 'sublet' ? [subletsLoader] : [ordersLoader, documentsLoader, proformasLoader];
  // The lists follow the order of the loaders above: orders, documents, proformas. The hook itself
  // runs on every render, and only its arguments depend on the section.
  const isKnown = useIsKnown(loaders, ...(section === 'sublet' ? [given] : [jobs, receipts, pis]));
  const Section = reportSections[section];
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">BI/Report</Text>
        <Text variant="note" color="mutedText">
          Business Intelligence & Reports
        </Text>
      </View>
      <Segments<ReportPeriod>
        segments={periods}
        selected={period}
        onSelect={(reportPeriod) => reports.change(workspace, { reportPeriod })}
      />
      <FilterChips
        label="Report"
        filters={sections}
        chosen={section}
        onChoose={(reportSection) => reports.change(workspace, { reportSection })}
      />
      {isKnown ? (
        <Section report={report} endOfToday={endOfToday} />
      ) : (
        <RecordsStatus
          loader={loaders}
          records={[]}
          empty={{ icon: 'bar-chart-outline', title: 'Nothing to report yet' }}
        />
      )}
    </WorkspacePage>
  );
}
