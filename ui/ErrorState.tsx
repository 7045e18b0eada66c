import { Button } from './Button';
import { EmptyState } from './EmptyState';

interface ErrorStateProps {
  title: string;
  note?: string;
  onRetry: () => void;
}

/** What stands where the content would be when it could not be had. */
export function ErrorState({ title, note, onRetry }: ErrorStateProps) {
  return (
    <EmptyState icon="cloud-offline-outline" title={title} note={note}>
      <Button kind="quiet" compact label="Try again" onPress={onRetry} />
    </EmptyState>
  );
}
