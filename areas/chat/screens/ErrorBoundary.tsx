import { Component, type ReactNode } from 'react';

import { reportDiagnosticEvent } from '@/areas/telemetry/diagnostics';
import { ErrorState } from '@/ui/ErrorState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';

interface ErrorBoundaryProps {
  title: string;
  /** What has gone wrong, in a sentence. */
  message?: string;
  onBack?: () => void;
  children: ReactNode;
}

/** Shows an error with a retry button where a chat can't be drawn. The rest of the app goes on. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasFailed: boolean }> {
  state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  componentDidCatch(error: unknown): void {
    console.warn('[ChatView] the chat could not be drawn', error);
    const { name, message } = error instanceof Error ? error : new Error(String(error));
    const report = {
      eventType: 'error',
      severity: 'error',
      errorName: name,
      message,
      area: 'chat',
    };
    reportDiagnosticEvent(report).catch(() => {
      // Reporting is best effort.
    });
  }

  render(): ReactNode {
    const { title, message, onBack, children } = this.props;
    if (!this.state.hasFailed) return children;
    return (
      <Screen scrolls={false} header={<ScreenHeader title={title} onBack={onBack} />}>
        <ErrorState
          title={message ?? "This chat can't be shown right now."}
          onRetry={() => this.setState({ hasFailed: false })}
        />
      </Screen>
    );
  }
}
