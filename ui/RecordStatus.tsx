import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';

interface RecordStatusProps {
  /** Why it couldn't be loaded; "" while it still may come. */
  problem: string;
  onRetry: () => void;
}

/** In place of a record that isn't there yet. Lists have `ListStatus`. */
export const RecordStatus = ({ problem, onRetry }: RecordStatusProps) =>
  problem ? <ErrorState kind="failed" title={problem} onRetry={onRetry} /> : <LoadingState />;
