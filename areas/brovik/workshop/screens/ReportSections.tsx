/*
 * Renders the sections of the business report, one of which the page picks from the map at the
 * end. They share one props type, so the page can draw whichever is chosen without knowing which
 * it is. Four of them only lay out the finished report they are given, while the sublet section
 * works out its own from the stores. The small formatters and row components are shared, so that
 * amounts, percentages and empty lists look alike throughout. Several are constants defined below
 * their first use, which works because they are read at render, after the module has loaded.
 */
import { type ReactNode, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import { dateFormat } from '@/base/dates';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { linkedBusinesses } from '../../clients/book/colleagues';
import { sublets } from '../../partners/sublets';
import { formatAmount } from '../../records/money/formatAmount';
import { Figures } from '../../workspace/screens/Figures';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { type ClientContribution, type Report, reports, within } from '../reports';
import { subletReportOf } from '../subletReport';
import { Bars } from './Bars';
import { ProgressBar } from './ProgressBar';

const formatMonth = dateFormat({ month: 'short' });
/** "₦89k", for narrow columns. */
const inShort = (naira: number): string => {
  // Formats the positive amount and puts the sign before the currency: -89,000 gives "−₦89k". The
  // negated value is above zero, so this recurses only once.
  if (naira < 0) return `−${inShort(-naira)}`;
  if (naira < 1000) return `₦${Math.round(naira)}`;
  // The limit is 999,500 and not a million because of the rounding: 999,499 gives "₦999k", but
  // 999,500 would round to "₦1000k". From there on the next line takes over and gives "₦1.0m".
  if (naira < 999_500) return `₦${Math.round(naira / 1000)}k`;
  return `₦${(naira / 1_000_000).toFixed(1)}m`;
};

/**
 * Null means that there is nothing to average and shows a dash, while a true zero shows "0.0
 * days".
 */
const inDays = (days: number | null) => (days === null ? '—' : `${days.toFixed(1)} days`);

/**
 * Expects a percentage, not a fraction: 66.7 gives "67%", but 0.667 would give "1%".
 */
const rounded = (percent: number) => `${Math.round(percent)}%`;

/**
 * Common to all sections, though endOfToday is read only by the sublet one.
 */
interface SectionProps {
  report: Report;
  endOfToday: number;
}

/**
 * The bars are labeled by month and show the count itself as text, as order counts are short
 * enough for a narrow column. The insights double as React keys, which needs their texts to
 * differ.
 */
const Overview = ({ report }: SectionProps) => (
  <>
    <Card style={styles.card}>
      <CardTitle>Business at a Glance</CardTitle>
      <Text variant="note" color="mutedText">
        Orders of the last six months
      </Text>
      <Bars
        bars={report.trend.map(({ start, orders: count }) => ({
          label: formatMonth(start),
          value: count,
          text: String(count),
        }))}
      />
    </Card>
    <Figures
      figures={[
        { label: 'Total Orders', value: report.totalOrders },
        { label: 'Completed', value: report.completed },
        { label: 'Delayed Jobs', value: report.delayedJobs },
      ]}
    />
    <Money report={report} />
    <Card style={styles.card}>
      <CardTitle>Actionable Insights</CardTitle>
      {insightsOf(report).map((insight) => (
        <Text key={insight} color="softText">{`• ${insight}`}</Text>
      ))}
    </Card>
  </>
);

/**
 * Gives three sentences whatever the data, one from each pair, so the card is never empty. The
 * clients' pair tests active clients and not repeat ones, so five clients without a second order
 * still read "0 of 5".
 */
const insightsOf = (report: Report): string[] => [
  report.outstanding > 0
    ? `${formatAmount(report.outstanding)} remains outstanding across ${report.openInvoices} invoice(s).`
    : 'No outstanding invoice balance is recorded for this period.',
  report.delayedJobs > 0
    ? `${report.delayedJobs} production job(s) are past their recorded due date.`
    : 'No active job is currently past its recorded due date.',
  report.activeClients > 0
    ? `${report.repeatClients} of ${report.activeClients} active client(s) placed more than one order in this period.`
    : 'Client repeat activity will appear once orders are recorded.',
];

/**
 * Shared by the overview and the financial section, so both state the same four amounts.
 * Outstanding turns urgent only above zero; a settled or overpaid balance keeps the normal color.
 */
const Money = ({ report }: { report: Report }) => (
  <Figures
    perLine={2}
    figures={[
      { label: 'Invoiced', value: formatAmount(report.invoiced) },
      { label: 'Collected', value: formatAmount(report.collected), color: 'done' },
      {
        label: 'Outstanding',
        value: formatAmount(report.outstanding),
        color: report.outstanding > 0 ? 'urgent' : undefined,
      },
      { label: 'Collection Rate', value: rounded(report.collectionRate) },
    ]}
  />
);

/**
 * A month without income shows a dash over its bar instead of "₦0". The list of debtors follows
 * the order of the report's contributions and does not sort them again.
 */
function Financial({ report }: SectionProps) {
  // Filters before cutting, so clients who owe nothing do not use up the six places.
  const owing = report.contributions.filter(({ outstanding }) => outstanding > 0).slice(0, 6);
  return (
    <>
      <Money report={report} />
      <Card style={styles.card}>
        <CardTitle>Collected Revenue Trend</CardTitle>
        <Text variant="overline" color="mutedText">
          LAST 6 MONTHS
        </Text>
        <Bars
          bars={report.trend.map(({ start, collected }) => ({
            label: formatMonth(start),
            value: collected,
            text: collected ? inShort(collected) : '—',
          }))}
        />
      </Card>
      <ListCard
        title="Outstanding Clients"
        empty="No client balance is currently recorded for this period."
      >
        {owing.map(({ key, name, openInvoices, outstanding }) => (
          <Line
            key={key}
            label={`${name} · ${openInvoices} invoice(s)`}
            value={formatAmount(outstanding)}
          />
        ))}
      </ListCard>
    </>
  );
}

/**
 * Each stage's bar is its share of all orders in the report: 3 of 12 fill 25%. Without orders the
 * share is set to 0, as dividing by zero would give NaN for the width.
 */
const Production = ({ report }: SectionProps) => (
  <>
    <Figures
      perLine={2}
      figures={[
        {
          label: 'Avg Turnaround',
          value: inDays(report.turnaround),
        },
        {
          label: 'Delayed Jobs',
          value: report.delayedJobs,
          color: report.delayedJobs > 0 ? 'urgent' : 'done',
        },
      ]}
    />
    <Card style={styles.card}>
      <CardTitle>Pipeline Distribution</CardTitle>
      {report.pipeline.map(({ label, count }) => (
        <View key={label} style={styles.line}>
          <Line label={label} value={String(count)} />
          <ProgressBar percent={report.totalOrders ? (count / report.totalOrders) * 100 : 0} />
        </View>
      ))}
    </Card>
  </>
);

/**
 * Hands each row the invoiced total of the whole report, so the shares are of all clients. Those
 * of the eight listed may add up to less than 100%.
 */
const Clients = ({ report }: SectionProps) => (
  <>
    <Figures
      perLine={2}
      figures={[
        { label: 'Active Clients', value: report.activeClients },
        { label: 'Repeat Clients', value: rounded(report.repeatRate) },
      ]}
    />
    <ListCard
      title="Top Clients by Contribution"
      empty="Client contribution will appear when official invoices exist."
    >
      {report.contributions.slice(0, 8).map((client, index) => (
        <TopClientRow
          key={client.key}
          client={client}
          place={index + 1}
          invoiced={report.invoiced}
        />
      ))}
    </ListCard>
  </>
);

/**
 * Leaves the given report aside and builds its own from the sublets, the chosen period and the
 * partner names. The period is read from the reports slice, so changing it there redraws this
 * section too.
 */
function Sublets({ endOfToday }: SectionProps) {
  const { me } = useWorkspace();
  const period = useSlice(reports, (now) => now.reportPeriod);
  const all = useSlice(sublets, (now) => now.sublets);
  const names = useSlice(linkedBusinesses, (now) => now.partnerNames);
  // The filter runs inside the memo, since its fresh array would defeat the memo if it were a
  // dependency. The end of the day is one, so the period moves on with the date.
  const report = useMemo(
    () => subletReportOf(all.filter(within(period, endOfToday)), me, names),
    [all, period, endOfToday, me, names],
  );
  // On-time work is measured against dated jobs only: 3 on time of 4 dated gives 75%, however many
  // jobs there were. With none dated there is no rate, so a dash stands there instead of 0%.
  return (
    <>
      <Figures
        perLine={2}
        figures={[
          { label: 'Active Outgoing', value: report.activeOutgoing },
          { label: 'Active Incoming', value: report.activeIncoming },
          { label: 'Completed Outgoing', value: report.completedOutgoing },
          { label: 'Completed Incoming', value: report.completedIncoming },
          { label: 'Payable Commitment', value: formatAmount(report.payable) },
          { label: 'Receivable Commitment', value: formatAmount(report.receivable) },
          { label: 'Avg Completion', value: inDays(report.average) },
          { label: 'On-time Completion', value: rounded(report.onTimeRate) },
        ]}
      />
      <ListCard
        title="Counterparty Performance"
        empty="No authoritative Sublet counterparty performance data yet."
      >
        {report.counterparties.slice(0, 8).map(({ uid, name, completed, jobs, onTime, dated }) => (
          <Line
            key={uid}
            label={`${name} · ${completed}/${jobs} completed`}
            value={dated ? rounded((onTime / dated) * 100) : '—'}
          />
        ))}
      </ListCard>
    </>
  );
}

interface ListCardProps {
  title: string;
  /** What to say when there is nothing. */
  empty: string;
  /**
   * Must be an array, because its length decides between the rows and the empty text. A single
   * element has no length to test, and the type rejects it.
   */
  children: readonly ReactNode[];
}

const ListCard = ({ title, empty, children }: ListCardProps) => (
  <Card style={styles.card}>
    <CardTitle>{title}</CardTitle>
    {children.length ? (
      children
    ) : (
      <Text variant="note" color="mutedText">
        {empty}
      </Text>
    )}
  </Card>
);

interface TopClientRowProps {
  client: ClientContribution;
  place: number;
  /** By all clients together. */
  invoiced: number;
}

/**
 * The label shows the true share, but the bar is at least 2% wide so that a small client still has
 * a visible one: a share of 0.4 reads "0%" beside a bar of 2.
 */
function TopClientRow({ client, place, invoiced }: TopClientRowProps) {
  // 50,000 of 200,000 gives 25. When nothing was invoiced the share is 0 and not NaN.
  const share = invoiced ? (client.invoiced / invoiced) * 100 : 0;
  return (
    <View style={styles.line}>
      <Line
        label={`${place}. ${client.name}`}
        value={`${formatAmount(client.invoiced)} · ${rounded(share)}`}
      />
      <ProgressBar percent={Math.max(share, 2)} />
    </View>
  );
}

/**
 * Marked accessible so that a screen reader reads label and value as one item instead of two
 * separate stops.
 */
const Line = ({ label, value }: { label: string; value: string }) => (
  <View accessible style={styles.head}>
    <Text variant="note" style={styles.fill}>
      {label}
    </Text>
    <Text variant="label">{value}</Text>
  </View>
);

/** What the page shows below its filters. */
export const reportSections = {
  overview: Overview,
  financial: Financial,
  production: Production,
  clients: Clients,
  sublet: Sublets,
};

/**
 * In a line the label takes the width that is left over, which pushes the value to the right edge.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  line: { gap: 6 },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
});
