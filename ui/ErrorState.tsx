/*
 * Shows a failure as an `EmptyState` with a button to try again. The caller words the title and
 * does the retry; the kind only picks the icon.
 */
import type { FailureKind } from '@/base/failure';
import { Button } from './Button';
import { EmptyState } from './EmptyState';
import type { IconName } from './Icon';

interface ErrorStateProps {
  kind?: FailureKind;
  title: string;
  onRetry: () => void;
}

/**
 * As a full `Record`, it stops compiling when a failure kind has no icon.
 */
const icons: Record<FailureKind, IconName> = {
  offline: 'cloud-offline-outline',
  refused: 'lock-closed-outline',
  failed: 'alert-circle-outline',
};

/** Takes the content's place when it couldn't be loaded. */
export const ErrorState = ({ kind = 'offline', title, onRetry }: ErrorStateProps) => (
  <EmptyState icon={icons[kind]} title={title}>
    <Button kind="quiet" compact label="Try again" onPress={onRetry} />
  </EmptyState>
);
