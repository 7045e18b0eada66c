/*
 * Tells people, in a small centred line with a lock, that the PIN comes next. It has no props or
 * state and goes below a form's main button.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';

export const PinNote = () => (
  <View style={styles.note}>
    <Icon name="lock-closed-outline" size={16} color="mutedText" />
    <Text variant="caption" color="mutedText">
      You confirm with your PIN in the next step.
    </Text>
  </View>
);

const styles = StyleSheet.create({
  note: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
  },
});
