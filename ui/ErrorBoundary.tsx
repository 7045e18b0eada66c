import { Component, type ReactNode } from 'react';

import { reportError } from '@/platform/app/uncaughtErrors';

interface ErrorBoundaryProps {
  /** Takes the place of what can't be drawn. */
  instead: (retry: () => void) => ReactNode;
  children: ReactNode;
}

/** What can't be drawn costs only its own place: the rest of the app goes on. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasFailed: boolean }> {
  state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  componentDidCatch = reportError;

  render(): ReactNode {
    const { instead, children } = this.props;
    return this.state.hasFailed ? instead(() => this.setState({ hasFailed: false })) : children;
  }
}
