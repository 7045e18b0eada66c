import { useState } from 'react';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import type { Fact } from '../../users/userFacts';
import type { LoadState } from '../../users/userLookup';
import { Block } from '../pieces/Block';
import { FactRow } from './FactRow';

interface FactListProps {
  title: string;
  icon: IconName;
  facts: Fact[];
  state: LoadState;
  /** Shown while there are no facts yet. */
  loading: string;
  /** Shown if there are none. */
  empty: Fact;
  onRetry: () => void;
}

const shortLength = 5;

/** The newest of a person's records. The others show on request: there can be hundreds. */
export function FactList({ title, icon, facts, state, loading, empty, onRetry }: FactListProps) {
  const [isLong, setLong] = useState(false);
  const shown = isLong ? facts : facts.slice(0, shortLength);
  const substitute = {
    loading: { label: title, lines: [loading] },
    failed: { label: empty.label, lines: ['This could not be loaded.'] },
    ready: empty,
  }[state];
  return (
    <Block title={title} note={facts.length ? String(facts.length) : ''}>
      <Card padded={false}>
        {shown.map((fact, index) => (
          <FactRow key={index} {...fact} icon={icon} separator={index > 0} />
        ))}
        {!facts.length && (
          <FactRow
            {...substitute}
            icon={icon}
            separator={false}
            trailing={
              state === 'failed' && (
                <Button compact kind="quiet" label="Try again" onPress={onRetry} />
              )
            }
          />
        )}
        {facts.length > shown.length && (
          <Button
            compact
            kind="link"
            label={`Show all ${facts.length}`}
            onPress={() => setLong(true)}
          />
        )}
      </Card>
    </Block>
  );
}
