import { useState } from 'react';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import type { EmptyStateProps } from '@/ui/EmptyState';
import { ListStatus } from '@/ui/ListStatus';
import type { LiveList } from '../../liveList';
import { useCount, useLiveList } from '../useConsole';
import { Block } from './Block';
import { Entry, type EntryContent } from './Entry';

interface EntriesProps<Row> {
  /** Of the block. */
  title: string;
  list: LiveList<Row>;
  /** How many entries show at first, and more with each press. Without it, all do. */
  max?: number;
  filter?: (row: Row) => boolean;
  empty: EmptyStateProps;
  describe: (row: Row) => EntryContent;
}

/** What is open in a live list. What is done shows on request, as it can be decided anew. */
export function Entries<Row extends { id: string }>({
  title,
  list,
  max = Infinity,
  filter = () => true,
  empty,
  describe,
}: EntriesProps<Row>) {
  const [pages, setPages] = useState(1);
  const [showsDone, setShowsDone] = useState(false);
  const live = useLiveList(list);
  const { rows } = useStore(live.store);
  const open = list.openOf(rows);
  const isOpen = new Set(open);
  const done = rows.filter((row) => !isOpen.has(row));
  const found = (showsDone ? [...open, ...done] : open).filter(filter);
  const shown = found.slice(0, pages * max);
  const rest = found.length - shown.length;
  return (
    <Card padded={false}>
      <ListStatus
        list={live}
        shown={shown.length}
        empty={open.length ? { icon: 'search', title: 'Nothing matches' } : empty}
      />
      {shown.map((row, index) => (
        <Entry key={row.id} separator={index > 0} {...describe(row)} />
      ))}
      {rest > 0 ? (
        <Button
          compact
          kind="link"
          label={`More (${rest})`}
          accessibilityLabel={`More: ${title}`}
          onPress={() => setPages(pages + 1)}
        />
      ) : (
        done.length > 0 &&
        !showsDone && (
          <Button
            compact
            kind="link"
            label={`Show what is done (${done.length})`}
            accessibilityLabel={`Show what is done: ${title}`}
            onPress={() => {
              setShowsDone(true);
              setPages(pages + 1);
            }}
          />
        )
      )}
    </Card>
  );
}

/** A live list as a block of its own, with the number of those that are open. */
export function Queue<Row extends { id: string }>(entries: EntriesProps<Row>) {
  const count = useCount(entries.list, entries.list.openOf);
  return (
    <Block title={entries.title} note={/^[1-9]/.test(count) ? count : ''}>
      <Entries {...entries} />
    </Block>
  );
}
