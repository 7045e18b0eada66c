import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CheckBox } from '@/ui/forms/CheckBox';
import type { CardSharing } from '../../sharing/cardSharing';

interface ConfirmedShareProps {
  sharing: CardSharing;
  /** What goes out, for the person to agree with. */
  terms: string;
  label: string;
  /** False while something is still being fetched. */
  isReady?: boolean;
  onShare: () => void;
}

/** The button that hands something out, which needs the person's agreement each time. */
export function ConfirmedShare({
  sharing,
  terms,
  label,
  isReady = true,
  onShare,
}: ConfirmedShareProps) {
  const { isConfirmed } = useStore(sharing.store);
  const { isBusy } = useTaskOf(sharing.tasks);
  return (
    <>
      <Card padded={false}>
        <CheckBox
          inset
          label={`I confirm this card and its visible information may be shared in ${terms}.`}
          note="You can cancel the Android sharing sheet before sending. Previously exported copies cannot be remotely erased."
          isChecked={isConfirmed}
          onChange={(isChecked) => sharing.store.setState({ isConfirmed: isChecked })}
        />
      </Card>
      <Button
        icon="share-social-outline"
        label={label}
        disabled={!isConfirmed || !isReady}
        busy={isBusy}
        onPress={onShare}
      />
    </>
  );
}
