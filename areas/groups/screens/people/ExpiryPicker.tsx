import { StyleSheet, View } from 'react-native';

import { Chip } from '@/ui/Chip';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { type Expiry, type ExpiryChoice, expiryChoices, typedDays } from '../../invitations/expiry';

interface ExpiryPickerProps {
  value: Expiry;
  onChange: (expiry: Expiry) => void;
  disabled?: boolean;
}

const labelOf = (choice: ExpiryChoice): string => {
  if (choice === 'custom') return 'Custom';
  return choice === 24 ? '24 hours' : `${choice / 24} days`;
};

export const ExpiryPicker = ({ value, onChange, disabled }: ExpiryPickerProps) => (
  <>
    <View accessibilityRole="radiogroup" style={styles.choices}>
      {expiryChoices.map((choice) => (
        <Chip
          key={choice}
          label={labelOf(choice)}
          selected={choice === value.choice}
          disabled={disabled}
          onPress={() => onChange({ ...value, choice })}
        />
      ))}
    </View>
    {value.choice === 'custom' && (
      <TextField
        hidesLabel
        label="Custom days (max 90)"
        placeholder="Custom days (max 90)"
        keyboardType="decimal-pad"
        editable={!disabled}
        value={value.customDays}
        onChangeText={(text) => onChange({ ...value, customDays: typedDays(text) })}
      />
    )}
  </>
);

const styles = StyleSheet.create({
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
