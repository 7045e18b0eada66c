/*
 * Lets the user choose how long an invitation stays valid, from fixed periods or a number of days
 * typed in. The component is controlled: it holds nothing itself and reports a whole new Expiry
 * for each change.
 */
import { ChipChoices } from '@/ui/forms/Choices';
import { TextField } from '@/ui/TextField';
import { type Expiry, type ExpiryChoice, expiryChoices, typedDays } from '../../invitations/expiry';

interface ExpiryPickerProps {
  value: Expiry;
  onChange: (expiry: Expiry) => void;
  disabled?: boolean;
  /** "3d" in place of "3 days", where the choices stand above a list. */
  isShort?: boolean;
  /** Shows this above the field for other days. */
  daysLabel?: string;
}

/**
 * Numeric choices are hours, shown as days: 72 gives "3 days". 24 is handled apart because the
 * division would read "1 days".
 */
const labelOf = (choice: ExpiryChoice): string => {
  if (choice === 'custom') return 'Custom';
  return choice === 24 ? '24 hours' : `${choice / 24} days`;
};

/**
 * Only for the visible chip; the accessibility label keeps the long form, so "3d" is still read
 * out as "3 days".
 */
const shortLabelOf = (choice: ExpiryChoice): string => {
  if (choice === 'custom') return 'Custom';
  return choice === 24 ? '24h' : `${choice / 24}d`;
};

const daysHint = 'Custom days (max 90)';

/**
 * Each change spreads the current value first, so switching from custom to a fixed period keeps
 * the typed days for a return to custom. Without daysLabel the hint serves as both the hidden
 * label and the placeholder.
 */
export const ExpiryPicker = ({
  value,
  onChange,
  disabled,
  isShort = false,
  daysLabel,
}: ExpiryPickerProps) => (
  <>
    <ChipChoices
      choices={expiryChoices.map((choice) => ({
        value: choice,
        label: isShort ? shortLabelOf(choice) : labelOf(choice),
        accessibilityLabel: labelOf(choice),
      }))}
      chosen={value.choice}
      disabled={disabled}
      onChoose={(choice) => onChange({ ...value, choice })}
    />
    {value.choice === 'custom' && (
      <TextField
        hidesLabel={!daysLabel}
        label={daysLabel ?? daysHint}
        placeholder={daysLabel ? 'e.g. 14' : daysHint}
        keyboardType="decimal-pad"
        editable={!disabled}
        value={value.customDays}
        onChangeText={(text) => onChange({ ...value, customDays: typedDays(text) })}
      />
    )}
  </>
);
