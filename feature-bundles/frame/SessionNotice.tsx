import { useMainApp } from '@/navigation/feature/MainApp';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { ErrorState } from '@/ui/ErrorState';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import type { FeatureSession } from './featureSession';

interface SessionNoticeProps {
  state: Exclude<FeatureSession['state'], 'open'>;
  /** The content is about to return: a spinner would only flash. */
  isBrief: boolean;
  onRetry: () => void;
}

/** Takes the content's place while nobody's may be shown. */
export function SessionNotice({ state, isBrief, onRetry }: SessionNoticeProps) {
  const mainApp = useMainApp();
  return (
    <Screen>
      {state === 'reading' && !isBrief && <LoadingState />}
      {state === 'unreadable' && (
        <ErrorState title="Your account could not be opened" onRetry={onRetry} />
      )}
      {state === 'ended' && (
        <EmptyState
          icon="lock-closed-outline"
          title="Your session has ended"
          note="Open Orvanta to restore it, then come back."
        >
          <Button compact label="Open Orvanta" onPress={() => mainApp.open('dashboard')} />
        </EmptyState>
      )}
    </Screen>
  );
}
