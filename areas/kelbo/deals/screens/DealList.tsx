/*
 * Lists the deals of the acting side as cards, and provides a heading for a single deal and the
 * wording for its sides. `DealList` takes the action that loads the rows together with the
 * matching labels, so the same list serves bargains and agreements. Rows come from the list's
 * store, which is given the desk's news to watch; pressing a card's button puts the case, the side
 * and the list's `kind` into the desk's selection.
 */
import { View } from 'react-native';
import { useStore } from 'zustand';

import { shortIds } from '@/base/inWords';
import type { KelboAction } from '@/contract/kelbo/paths';
import type { DealSide, DealSummary } from '@/contract/kelbo/terms';
import { useList } from '@/store/useList';
import { Button } from '@/ui/Button';
import type { IconName } from '@/ui/Icon';
import { ListStatus } from '@/ui/ListStatus';
import { Text } from '@/ui/Text';
import { actInKelboCapacity } from '../../service/kelboService';
import { type DealSelection, select } from '../../workspace/desk';
import { PanelCard } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { actingOf } from '../record';

/**
 * Anything other than 'buyer' reads as 'Provider'.
 */
export const sideLabel = (side: string): string => (side === 'buyer' ? 'Buyer' : 'Provider');

interface DealListProps {
  action: KelboAction<object, DealSummary[]>;
  /** What opens with a deal. */
  kind: 'bargain' | 'agreement';
  /**
   * A status with no entry here is shown on the card as it came.
   */
  statusLabels: Readonly<Record<string, string>>;
  failure: string;
  empty: { icon: IconName; title: string };
  refresh: string;
  open: string;
}

/** The deals of the acting side. */
export function DealList({
  action,
  kind,
  statusLabels,
  failure,
  empty,
  refresh,
  open,
}: DealListProps) {
  const desk = useDesk();
  const list = useList<DealSummary>({
    // The capacity is looked up at each load, so a refresh uses the one that the desk has by then.
    load: () => actInKelboCapacity(actingOf(desk), action),
    watch: desk.onNews,
    failure,
  });
  const { rows, status } = useStore(list.store);
  const choose = (data: DealSelection) => select(desk, { kind, data });
  // The key joins case and side, so the two sides of one case would give two distinct cards.
  return (
    <>
      <Button
        compact
        kind="outlined"
        label={refresh}
        disabled={status === 'loading'}
        onPress={() => void list.refresh()}
      />
      <ListStatus list={list} empty={empty} />
      {rows.map(({ caseId, side, subject, partner, status: stage, isOwnTurn }) => (
        <PanelCard key={`${caseId} ${side}`}>
          <Text variant="strong">{subject}</Text>
          {partner !== '' && <Text variant="label">{`With ${partner}`}</Text>}
          <Text variant="note" color="mutedText">
            {`${sideLabel(side)} · ${statusLabels[stage] ?? stage}`}
          </Text>
          {isOwnTurn && (
            <Text variant="label" color="pending">
              Your turn
            </Text>
          )}
          <Button
            compact
            kind="outlined"
            label={open}
            accessibilityLabel={`${open}: ${subject}`}
            onPress={() => choose({ caseId, side })}
          />
        </PanelCard>
      ))}
    </>
  );
}

interface DealHeadProps {
  caseId: string;
  side: DealSide;
  subject: string;
  partner: string;
  closedBecause: string;
}

/**
 * An empty `partner` leaves out its line instead of printing a bare 'With'. `closedBecause` is
 * passed on as a warning below the heading.
 */
export const DealHead = ({ caseId, side, subject, partner, closedBecause }: DealHeadProps) => (
  <>
    <View>
      <Text variant="heading">{subject}</Text>
      {partner !== '' && <Text variant="label">{`With ${partner}`}</Text>}
      <Text variant="caption" color="mutedText">{`Case ID ${shortIds(caseId)}`}</Text>
      <Text variant="note" color="softText">{`Acting as ${sideLabel(side)}`}</Text>
    </View>
    <StepMessage kind="warning" message={closedBecause} />
  </>
);
