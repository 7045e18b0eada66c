import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import type { BcgBusinessDetails } from '../../company/details';
import type { StepProps } from './steps.types';

type TextKey = {
  [Key in keyof BcgBusinessDetails]: BcgBusinessDetails[Key] extends string ? Key : never;
}[keyof BcgBusinessDetails];

interface DetailFieldProps extends Pick<StepProps, 'details' | 'onChange'> {
  name: TextKey;
  label: string;
  multiline?: boolean;
  keyboard?: 'phone-pad' | 'email-address' | 'url';
}

/** One text of the details. */
export function DetailField({ details, onChange, name, label, ...look }: DetailFieldProps) {
  const { multiline, keyboard } = look;
  const longest = multiline ? 300 : 120;
  return (
    <TextField
      label={label}
      accessibilityLabel={`BCG ${label}`}
      placeholder={label}
      value={String(details[name])}
      multiline={multiline}
      maxLength={longest}
      keyboardType={keyboard}
      autoCapitalize={keyboard ? 'none' : 'sentences'}
      onChangeText={(text) => onChange({ [name]: text.slice(0, longest) })}
    />
  );
}

export const Hint = ({ children }: { children: string }) => (
  <Text variant="note" color="mutedText">
    {children}
  </Text>
);
