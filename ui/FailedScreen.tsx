import { ErrorState } from './ErrorState';
import { Screen } from './Screen';
import { ScreenHeader } from './ScreenHeader';

interface FailedScreenProps {
  title?: string;
  /** What has gone wrong, in a sentence. */
  message?: string;
  onBack?: () => void;
  onRetry: () => void;
}

/** For an `ErrorBoundary` around a whole screen. */
export const FailedScreen = ({
  title = '',
  message = "This page can't be shown right now.",
  onBack,
  onRetry,
}: FailedScreenProps) => (
  <Screen scrolls={false} header={<ScreenHeader title={title} onBack={onBack} />}>
    <ErrorState kind="failed" title={message} onRetry={onRetry} />
  </Screen>
);
