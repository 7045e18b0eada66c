import { Component, type ReactNode } from 'react';

import { reportError } from '@/platform/app/uncaughtErrors';

interface ErrorBoundaryProps {
  /** Takes the place of what can't be drawn. */
  instead: (retry: () => void) => ReactNode;
  /** What is drawn, if that can change: another one is tried anew. */
  of?: unknown;
  children: ReactNode;
}

interface ErrorBoundaryState {
  hasFailed: boolean;
  of?: unknown;
}

/** In milliseconds. Whoever passes on reports begins only after the app's first page was drawn. */
const reportDelay = 100;

/** What can't be drawn costs only its own place: the rest of the app goes on. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  state: ErrorBoundaryState = { hasFailed: false, of: this.props.of };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  static getDerivedStateFromProps = ({ of }: ErrorBoundaryProps, state: ErrorBoundaryState) =>
    of === state.of ? null : { of, hasFailed: false };

  componentDidCatch(error: unknown): void {
    setTimeout(() => reportError(error), reportDelay);
  }

  render(): ReactNode {
    const { instead, children } = this.props;
    return this.state.hasFailed ? instead(() => this.setState({ hasFailed: false })) : children;
  }
}
