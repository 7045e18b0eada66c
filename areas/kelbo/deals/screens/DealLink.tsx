/*
 * Draws a button that takes the user from one stage of a deal to the page of another. Pressing it
 * opens the destination first and selects the deal there afterwards.
 */
import { Button } from '@/ui/Button';
import { type DealSelection, type Desk, openDestination, select } from '../../workspace/desk';
import { useDesk } from '../../workspace/screens/useDesk';

const opener =
  (kind: 'bargain' | 'agreement', destination: string) =>
  async (desk: Desk, data: DealSelection): Promise<void> => {
    // The selection waits for the destination: if `openDestination` resolves to something falsy,
    // the deal is not selected.
    if (await openDestination(desk, destination, 'cr')) select(desk, { kind, data });
  };

const openBargain = opener('bargain', 'Bargains');
const openAgreement = opener('agreement', 'Agreements');

const links = {
  bargain: { label: 'Open Hesker bargain', open: openBargain },
  agreement: { label: 'Open Jantel agreement', open: openAgreement },
};

interface DealLinkProps {
  to: keyof typeof links;
  deal: DealSelection;
  isMain?: boolean;
  disabled: boolean;
}

/** From one stage of a deal to another, which is on another page. */
export function DealLink({ to, deal, isMain = false, disabled }: DealLinkProps) {
  const desk = useDesk();
  const { label, open } = links[to];
  return (
    <Button
      compact={!isMain}
      kind={isMain ? 'filled' : 'outlined'}
      label={label}
      disabled={disabled}
      onPress={() => void open(desk, deal)}
    />
  );
}
