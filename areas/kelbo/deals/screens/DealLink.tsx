import { Button } from '@/ui/Button';
import { type DealSelection, openDestination, select } from '../../workspace/desk';
import { useDesk } from '../../workspace/screens/useDesk';

const links = {
  bargain: { label: 'Open Hesker bargain', destination: 'Bargains' },
  agreement: { label: 'Open Jantel agreement', destination: 'Agreements' },
} as const;

interface DealLinkProps {
  to: keyof typeof links;
  deal: DealSelection;
  isMain?: boolean;
  disabled: boolean;
}

/** From one stage of a deal to another, which is on another page. */
export function DealLink({ to, deal, isMain = false, disabled }: DealLinkProps) {
  const desk = useDesk();
  const { label, destination } = links[to];
  async function open() {
    if (await openDestination(desk, destination, 'cr')) select(desk, { kind: to, data: deal });
  }
  return (
    <Button
      compact={!isMain}
      kind={isMain ? 'filled' : 'outlined'}
      label={label}
      disabled={disabled}
      onPress={() => void open()}
    />
  );
}
