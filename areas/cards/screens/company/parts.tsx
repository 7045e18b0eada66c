import { StyleSheet, View } from 'react-native';

import { Chip } from '@/ui/Chip';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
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

interface ChoicesProps<Value> {
  caption?: string;
  options: readonly (readonly [value: Value, label: string])[];
  selected: Value;
  onSelect: (value: Value) => void;
}

/** One of several answers. */
export function Choices<Value extends string | number>(props: ChoicesProps<Value>) {
  const { caption, options, selected, onSelect } = props;
  return (
    <View style={styles.group}>
      {caption && <SectionLabel>{caption}</SectionLabel>}
      <View accessibilityRole="radiogroup" style={styles.chips}>
        {options.map(([value, label]) => (
          <Chip
            key={value}
            label={label}
            selected={value === selected}
            onPress={() => onSelect(value)}
          />
        ))}
      </View>
    </View>
  );
}

export const Hint = ({ children }: { children: string }) => (
  <Text variant="note" color="mutedText">
    {children}
  </Text>
);

const styles = StyleSheet.create({
  group: { gap: spacing.small },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
});
