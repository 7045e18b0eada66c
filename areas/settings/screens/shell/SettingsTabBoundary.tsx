/*
 * Catches errors thrown while its children are drawn, reports them and shows a message with a way
 * to try again. The failure's text is the whole state: null draws the children, and a string draws
 * the message.
 */
import { Component, type ReactNode } from 'react';

import { reportError } from '@/platform/app/uncaughtErrors';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';

interface SettingsTabBoundaryProps {
  tabName: string;
  onRecover?: () => void;
  children: ReactNode;
}

/** Shows an error in place of a section that can't be drawn. The others go on. */
export class SettingsTabBoundary extends Component<
  SettingsTabBoundaryProps,
  { failure: string | null }
> {
  state = { failure: null };

  /**
   * The result must never be null, or the broken children would be drawn again. An error with an
   * empty message, or a thrown value that isn't an `Error`, becomes "Unknown error".
   */
  static getDerivedStateFromError = (error: unknown) => ({
    failure: (error instanceof Error && error.message) || 'Unknown error',
  });

  componentDidCatch(error: Error): void {
    console.warn(`[SettingsTab] ${this.props.tabName}: ${error.message}`);
    reportError(error);
  }

  render(): ReactNode {
    const { tabName, onRecover, children } = this.props;
    const { failure } = this.state;
    if (failure === null) return children;
    // Clearing the failure mounts the children afresh. If they throw again, the message returns.
    const retry = () => this.setState({ failure: null });
    return (
      <EmptyState icon="warning-outline" title={`${tabName} tab crashed`} note={failure}>
        <Button compact kind="quiet" label="Retry" onPress={retry} />
        {onRecover && <Button compact kind="link" label="Back" onPress={onRecover} />}
      </EmptyState>
    );
  }
}
