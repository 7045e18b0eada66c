import { StyleSheet, View } from 'react-native';

import { Text } from './Text';

interface SpokenCountProps {
  /** Nothing is said before somebody searches. */
  query: string;
  count: number;
}

/** Says to screen readers what a search has found, which others see below it. */
export const SpokenCount = ({ query, count }: SpokenCountProps) => (
  <View accessibilityLiveRegion="polite" style={styles.unseen}>
    {query.trim() !== '' && <Text style={styles.words}>{`Results: ${count}`}</Text>}
  </View>
);

const styles = StyleSheet.create({
  // Phones don't speak of what is see-through or has no size.
  unseen: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', pointerEvents: 'none' },
  words: { width: 200, color: 'transparent' },
});
