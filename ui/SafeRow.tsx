import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { ErrorBoundary } from './ErrorBoundary';
import { Text } from './Text';
import { spacing } from './theme';

interface SafeRowProps {
  /** The record that the row shows. */
  of: unknown;
  children: () => ReactNode;
}

/** A record that can't be drawn costs only its own row. It may come from somebody else's phone. */
export const SafeRow = ({ of, children }: SafeRowProps) => (
  <ErrorBoundary of={of} instead={() => <Unshown />}>
    <Drawn draw={children} />
  </ErrorBoundary>
);

/** Within the boundary, so that it also catches what fails before there is a component. */
const Drawn = ({ draw }: { draw: () => ReactNode }) => draw();

const Unshown = () => (
  <Text variant="note" color="mutedText" style={styles.unshown}>
    This entry can’t be shown.
  </Text>
);

const styles = StyleSheet.create({
  unshown: { paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
});
