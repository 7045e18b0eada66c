import { StyleSheet, View } from 'react-native';

import { isInCapitals } from '../capitals';
import { Text } from '../Text';
import { spacing } from '../theme';

interface FieldLabelProps {
  label: string;
  /** At the end of the line, such as how many there may be. */
  aside?: string;
}

/** Above a field, which tells screen readers the label itself. */
export const FieldLabel = ({ label, aside }: FieldLabelProps) => (
  <View style={styles.line}>
    <Text
      aria-hidden
      variant={isInCapitals(label) ? 'overline' : 'label'}
      color="mutedText"
      style={styles.label}
    >
      {label}
    </Text>
    {Boolean(aside) && (
      <Text variant="caption" color="mutedText">
        {aside}
      </Text>
    )}
  </View>
);

/** Below a field, if something is wrong with it. */
export const FieldError = ({ error }: { error?: string }) =>
  error ? (
    <Text variant="caption" color="dangerText" accessibilityLiveRegion="polite">
      {error}
    </Text>
  ) : null;

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  // Keeps "(optional)" in "NOTE (optional)" small.
  label: { flex: 1, textTransform: 'none' },
});
