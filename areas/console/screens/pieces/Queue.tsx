import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { ListStatus } from '@/ui/ListStatus';
import type { LiveList } from '../../liveList';
import { useLiveList, useRows } from '../useConsole';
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
  const shown = useRows(list).filter(filter).slice(0, max);
  return (
    <Card padded={false}>
      <ListStatus list={useLiveList(list)} shown={shown.length} empty={empty} />
      {shown.map((row, index) => (
        <Entry key={row.id} separator={index > 0} {...describe(row)} />
      ))}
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
