/*
 * Catches what its children throw while they are drawn, and shows a notice with a retry button in
 * their place. The error first becomes state, which render reads, and is then logged. Retry clears
 * that state, so the children are mounted anew; if they throw again, the notice comes back.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';

import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';

interface TabErrorBoundaryProps {
  tabName: string;
  children: ReactNode;
}

interface TabErrorBoundaryState {
  hasError: boolean;
  errorMessage: string;
}

/** Keeps the rest of the workspace alive when one pane fails. */
export class TabErrorBoundary extends Component<TabErrorBoundaryProps, TabErrorBoundaryState> {
  state: TabErrorBoundaryState = { hasError: false, errorMessage: '' };

  static getDerivedStateFromError(error: unknown): TabErrorBoundaryState {
    // Anything can be thrown, not only an Error. Other values, and errors with an empty message,
    // show as "Unknown error".
    const errorMessage = error instanceof Error ? error.message : '';
    return { hasError: true, errorMessage: errorMessage || 'Unknown error' };
  }

  componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    // React's stack begins with a line break, so the innermost component is in the second line.
    const component = componentStack?.split('\n')[1]?.trim() ?? '';
    console.warn(
      `[TabErrorBoundary] Tab: ${this.props.tabName} | Error: ${error.message} | Component: ${component}`,
    );
  }

  render() {
    if (!this.state.hasError) return this.props.children;
    return (
      <EmptyState
        icon="warning-outline"
        title={`${this.props.tabName} tab crashed`}
        note={this.state.errorMessage}
      >
        <Button
          compact
          kind="quiet"
          label="Retry"
          onPress={() => this.setState({ hasError: false, errorMessage: '' })}
        />
      </EmptyState>
    );
  }
}
