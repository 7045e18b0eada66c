import { Button } from './Button';
import { EmptyState } from './EmptyState';

interface ErrorStateProps {
  title: string;
  note?: string;
  onRetry: () => void;
}

/** Takes the content's place when it couldn't be loaded. */
export function ErrorState({ title, note, onRetry }: ErrorStateProps) {
  return (
    <EmptyState icon="cloud-offline-outline" title={title} note={note}>
      <Button kind="quiet" compact label="Try again" onPress={onRetry} />
    </EmptyState>
  );
}
