import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { EmptyState } from '@/ui/EmptyState';

export type WorkspaceMode = 'business' | 'individual';

interface BrovikManagerNativeProps {
  initialMode: WorkspaceMode;
  onOpenMessages: (payload?: { contactUid?: string; conversationId?: string }) => void;
  /** Takes the reference of the receivable to show, or an object that holds it. */
  onOpenCofra: (receivable?: string | object) => void;
}

const titles: Record<WorkspaceMode, string> = {
  business: 'Your tailoring business opens here',
  individual: 'Your tailors and orders open here',
};

/** Stands where the workspace will be, and leads back from there. */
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
