/*
 * Lists the bargains of the acting capacity and opens the selected one. A bargain is loaded into a
 * record, which is handed on with its value so that the detail can take steps and reload. This
 * level keeps the message and the way back, which remain when there is no value.
 */
import { bargainDetails, bargainList } from '@/contract/kelbo/bargains';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { actInKelboCapacity } from '../../service/kelboService';
import { type DealSelection, select } from '../../workspace/desk';
import { PanelCard } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { useFollowing } from '../../workspace/screens/useFollowing';
import { actingOf } from '../record';
import { BargainDetail } from './BargainDetail';
import { DealList } from './DealList';
import { offerStatuses } from './OfferBlock';
import { useRecord } from './useRecord';

const failure = 'Unable to load this bargain.';

export const Bargains = () => (
  <DealList
    action={bargainList}
    kind="bargain"
    statusLabels={offerStatuses}
    failure={failure}
    empty={{
      icon: 'swap-horizontal-outline',
      title: 'No quotations or bargains are available in this capacity.',
    }}
    refresh="Refresh bargains"
    open="Open bargain"
  />
);

/**
 * Another case or side gets a fresh component, so no draft or question passes from one deal to the
 * next.
 */
export const SelectedBargain = ({
  selection: { data },
}: {
  selection: { data: DealSelection };
}) => <Bargain key={`${data.caseId} ${data.side}`} deal={data} />;

function Bargain({ deal: { caseId, side } }: { deal: DealSelection }) {
  const desk = useDesk();
  // The hint follows the success text when the read after a step fails: "Offer accepted. Reload to
  // see the latest bargain."
  const { record, value, message, isLoading, isBusy } = useRecord({
    load: () => actInKelboCapacity(actingOf(desk), bargainDetails, { caseId, side }),
    failure,
    reloadHint: 'Reload to see the latest bargain.',
  });
  // An accepted offer ends the bargaining, so following stops there.
  useFollowing(record.follow, value !== null && !value.acceptedOffer);
  // The reload button here stands in for the detail's own, which is gone when there is no value.
  // The detail's button also drops the draft, so the two aren't interchangeable.
  return (
    <>
      <Button compact kind="outlined" label="Back to bargains" onPress={() => select(desk, null)} />
      {isLoading && !value && (
        <Text variant="note" color="mutedText">
          Loading bargain…
        </Text>
      )}
      <StepMessage message={message} />
      {value && (
        <PanelCard>
          <BargainDetail detail={value} record={record} isLoading={isLoading} isBusy={isBusy} />
        </PanelCard>
      )}
      {!value && !isLoading && (
        <Button compact kind="outlined" label="Reload bargain" onPress={() => void record.load()} />
      )}
    </>
  );
}
