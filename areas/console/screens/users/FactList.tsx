/*
 * Shows a list of records as a titled block that starts short and can be unfolded. The list's
 * store supplies rows, status and problem, and describe turns each row into a FactRow. When there
 * are no rows, or loading went wrong, a substitute row stands at the top and says why. Rows loaded
 * before a failure stay visible under it.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import type { List } from '@/base/list';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import type { Fact } from '../../users/userFacts';
import { Block } from '../pieces/Block';
import { FactRow } from './FactRow';

interface FactListProps<Row> {
  title: string;
  icon: IconName;
  list: List<Row>;
  describe: (row: Row) => Fact;
  /** Shown while there are no facts yet. */
  loading: string;
  /** Shown if there are none. */
  empty: Fact;
}

/**
 * With 12 rows, 5 show along with "Show all 12"; with exactly 5 there is no button.
 */
const shortLength = 5;

/** The newest of a person's records. The others show on request: there can be hundreds. */
export function FactList<Row>(props: FactListProps<Row>) {
  const { title, icon, list, describe, loading, empty } = props;
  const { rows, status, problem } = useStore(list.store);
  // Goes only from short to long. It lasts as long as the component is mounted, so showing another
  // person needs a new key further up.
  const [isLong, setLong] = useState(false);
  const shown = isLong ? rows : rows.slice(0, shortLength);
  // Whatever is neither ready nor loading counts as failed, a refusal included, and offers "Try
  // again". The first record then needs a separator too, as the failure row stands above it.
  const hasFailed = status !== 'ready' && status !== 'loading';
  // Worked out on each render, but shown only after a failure or without rows. All failed statuses
  // share one entry, which keeps the label of the empty fact and gives the problem as its line.
  const substitute = {
    loading: { label: title, lines: [loading] },
    ready: empty,
    failed: { label: empty.label, lines: [problem] },
  }[hasFailed ? 'failed' : status];
  return (
    <Block title={title} note={rows.length ? String(rows.length) : ''}>
      <Card padded={false}>
        {(hasFailed || !rows.length) && (
          <FactRow
            {...substitute}
            icon={icon}
            separator={false}
            trailing={
              hasFailed && (
                <Button
                  compact
                  kind="quiet"
                  label="Try again"
                  onPress={() => void list.refresh()}
                />
              )
            }
          />
        )}
        {shown.map((row, index) => (
          <FactRow key={index} {...describe(row)} icon={icon} separator={index > 0 || hasFailed} />
        ))}
        {rows.length > shown.length && (
          <Button
            compact
            kind="link"
            label={`Show all ${rows.length}`}
            onPress={() => setLong(true)}
          />
        )}
      </Card>
    </Block>
  );
}
