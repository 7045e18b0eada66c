import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { ErrorState } from '@/ui/ErrorState';
import type { IconName } from '@/ui/Icon';
import { LoadingState } from '@/ui/LoadingState';
import type { LiveList } from '../../liveList';
import { useList, useRows } from '../useConsole';
import { Block } from './Block';
import { Entry, type EntryContent } from './Entry';

interface EntriesProps<Row> {
  list: LiveList<Row>;
  /** How many entries show at most. Without it, all do. */
  max?: number;
  filter?: (row: Row) => boolean;
  empty: { icon: IconName; title: string; note: string };
  describe: (row: Row) => EntryContent;
}

/** The first entries of a live list. */
export function Entries<Row extends { id: string }>({
  list,
  max = Infinity,
  filter = () => true,
  empty,
  describe,
}: EntriesProps<Row>) {
  const { rows, status, retry } = useList(list);
  return (
    <Card padded={false}>
      {rows
        .filter(filter)
        .slice(0, max)
        .map((row, index) => (
          <Entry key={row.id} separator={index > 0} {...describe(row)} />
        ))}
      {!rows.length && status === 'loading' && <LoadingState />}
      {!rows.length && status === 'failed' && (
        <ErrorState title="This list can't be loaded." onRetry={retry} />
      )}
      {!rows.length && status === 'ready' && <EmptyState {...empty} />}
    </Card>
  );
}

/** A live list as a block of its own, with its length. */
export function Queue<Row extends { id: string }>({
  title,
  ...entries
}: EntriesProps<Row> & { title: string }) {
  const { length } = useRows(entries.list);
  const { max = length } = entries;
  return (
    <Block title={title} note={length > max ? `${max} of ${length}` : String(length || '')}>
      <Entries {...entries} />
    </Block>
  );
}
