import { StyleSheet, View } from 'react-native';

import { Text } from './Text';
import { Touchable } from './Touchable';
import { sizes, spacing, useColors } from './theme';

interface SwitchRowProps {
  title: string;
  note?: string;
  value: boolean;
  onChange: (value: boolean) => void;
  disabled?: boolean;
}

export function SwitchRow({ title, note, value, onChange, disabled = false }: SwitchRowProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityLabel={title}
      accessibilityRole="switch"
      accessibilityState={{ checked: value, disabled }}
      disabled={disabled}
      onPress={() => onChange(!value)}
      style={styles.row}
    >
      <View style={styles.words}>
        <Text variant="strong" color={disabled ? 'disabledText' : 'text'}>
          {title}
        </Text>
        {note && (
          <Text variant="note" color="mutedText">
            {note}
          </Text>
        )}
      </View>
      <View
        style={[
          styles.track,
          { backgroundColor: value ? colors.accent : colors.raised },
          value && styles.trackOn,
        ]}
      >
        <View
          style={[styles.knob, { backgroundColor: value ? colors.onAccent : colors.mutedText }]}
        />
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.medium,
    minHeight: sizes.header,
    paddingHorizontal: spacing.gutter,
    paddingVertical: 10,
  },
  words: { flex: 1, gap: 2 },
  track: { width: 46, padding: 4, borderRadius: 14 },
  trackOn: { alignItems: 'flex-end' },
  knob: { width: 20, height: 20, borderRadius: 10 },
});
