import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { EmptyState } from '@/ui/EmptyState';

export type WorkspaceMode = 'business' | 'individual';

interface BrovikManagerNativeProps {
  initialMode: WorkspaceMode;
  onOpenMessages: (payload?: { contactUid?: string; conversationId?: string }) => void;
  /** The receivable's reference, or an object that contains it. */
  onOpenCofra: (receivable?: string | object) => void;
}

const titles: Record<WorkspaceMode, string> = {
  business: 'Your tailoring business opens here',
  individual: 'Your tailors and orders open here',
};

/** A placeholder for the workspace, with the way back. */
export const BrovikManagerNative = ({
  initialMode,
  onOpenMessages,
  onOpenCofra,
}: BrovikManagerNativeProps) => (
  <EmptyState
    icon="time-outline"
    title={titles[initialMode]}
    note="The workspace comes with a later version."
  >
    <ButtonRow>
      <Button kind="quiet" compact label="Messages" onPress={() => onOpenMessages()} />
      <Button kind="quiet" compact label="Cofra" onPress={() => onOpenCofra()} />
    </ButtonRow>
  </EmptyState>
);
