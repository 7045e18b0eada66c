/*
 * Centres a spinner in the height its parent has left.
 */
import { StyleSheet, View } from 'react-native';

import { Spinner } from './Spinner';
import { spacing } from './theme';

interface LoadingStateProps {
  /** What is loading, for screen readers. */
  label?: string;
}

export function LoadingState({ label = 'Loading' }: LoadingStateProps) {
  // `accessible` makes the view and its spinner one element, so screen readers meet a single
  // progress bar with this label.
  return (
    <View
      accessible
      accessibilityLabel={label}
      accessibilityRole="progressbar"
      style={styles.state}
    >
      <Spinner />
    </View>
  );
}

const styles = StyleSheet.create({
  state: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.large },
});
