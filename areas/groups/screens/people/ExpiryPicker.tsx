import { ChipChoices } from '@/ui/forms/Choices';
import { TextField } from '@/ui/TextField';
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
    <ChipChoices
      choices={expiryChoices.map((choice) => ({ value: choice, label: labelOf(choice) }))}
      chosen={value.choice}
      disabled={disabled}
      onChoose={(choice) => onChange({ ...value, choice })}
    />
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
