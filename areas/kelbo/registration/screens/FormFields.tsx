/*
 * Draws a form from a list of field descriptions, each as a switch, a picker, a set of chips or a
 * text input, depending on its `kind`. Answers aren't kept here: they are read from `form`, and an
 * edit leaves through `onChange` as an object with just the changed keys, which the caller has to
 * merge. As the fields to show are worked out from the current answers, an edit can make others
 * appear or vanish.
 */
import { StyleSheet, View } from 'react-native';

import { type FormData, type FormField, shownFields, textField } from '@/contract/kelbo/forms';
import { Chip } from '@/ui/Chip';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { OptionPicker } from './OptionPicker';

interface FieldsProps {
  form: FormData;
  disabled: boolean;
  onChange: (changes: FormData) => void;
}

/** The fields of a form that apply to what has been answered so far. */
export const FormFields = ({ fields, ...props }: { fields: readonly FormField[] } & FieldsProps) =>
  shownFields(fields, props.form).map((field) => (
    <Field key={field.key} field={field} {...props} />
  ));

function Field({ field, form, disabled, onChange }: { field: FormField } & FieldsProps) {
  const { key, kind, limit, isRequired, resets, choices, states } = field;
  // A required field is marked with an asterisk, so "City" reads "City *", but a switch keeps its
  // plain title.
  const label = isRequired && kind !== 'switch' ? `${field.label} *` : field.label;
  // `resets` is spread first, so the new answer wins if both hold the same key. With `resets` of
  // `{ city: '' }`, choosing 'FR' for `country` sends `{ city: '', country: 'FR' }` as one change.
  const set = (value: unknown) => onChange({ ...resets, [key]: value });
  switch (kind) {
    case 'switch':
      return (
        <View style={styles.switch}>
          <SwitchRow
            inset
            title={label}
            note={form[key] === true ? states?.on : states?.off}
            value={form[key] === true}
            disabled={disabled}
            onChange={set}
          />
        </View>
      );
    case 'choice':
      return (
        <OptionPicker
          label={label}
          placeholder={`Select ${field.label.toLowerCase()}`}
          choices={choices?.(form) ?? []}
          chosen={textField(form, key)}
          disabled={disabled}
          onChoose={set}
        />
      );
    case 'several':
      return <SeveralChoices field={field} form={form} disabled={disabled} onChange={onChange} />;
    default: {
      // `onBlur` compares this value with its trimmed form and calls `set` only if they differ.
      // Leaving a field that needs no trimming thus doesn't send its `resets`.
      const typed = textField(form, key);
      // Keyboards add a space after what they complete.
      const hasSpaces = field.input !== 'email' && field.input !== 'url';
      // Emails and URLs are trimmed at each keystroke, other text only on blur. Trimming that
      // while somebody types would swallow the space after "New" before "York" could follow.
      return (
        <TextField
          label={label}
          placeholder={field.placeholder ?? field.label}
          value={typed}
          maxLength={limit}
          multiline={kind === 'long'}
          editable={!disabled}
          keyboardType={field.input && keyboards[field.input]}
          autoCapitalize={hasSpaces ? undefined : 'none'}
          onChangeText={(text) => set(hasSpaces ? text : text.trim())}
          onBlur={() => typed !== typed.trim() && set(typed.trim())}
        />
      );
    }
  }
}

const keyboards = {
  email: 'email-address',
  phone: 'phone-pad',
  url: 'url',
  number: 'numeric',
} as const;

function SeveralChoices({
  field: { key, label, choices },
  form,
  disabled,
  onChange,
}: { field: FormField } & FieldsProps) {
  const offered = choices?.(form) ?? [];
  const given = form[key];
  // A missing answer, or one that isn't a list, counts as nothing chosen.
  const chosen: readonly unknown[] = Array.isArray(given) ? given : [];
  if (offered.length === 0) return null;
  return (
    <View style={styles.several}>
      <Text variant="note" color="mutedText">
        {label}
      </Text>
      <View style={styles.chips}>
        {offered.map(({ value, label: name }) => {
          const isChosen = chosen.includes(value);
          // A press sends a whole new list and leaves the old one untouched: from ['a', 'b'],
          // pressing b sends ['a'], and pressing c sends ['a', 'b', 'c'].
          const rest = chosen.filter((one) => one !== value);
          return (
            <Chip
              key={value}
              isMultiple
              label={isChosen ? `✓ ${name}` : name}
              accessibilityLabel={name}
              selected={isChosen}
              disabled={disabled}
              onPress={() => onChange({ [key]: isChosen ? rest : [...chosen, value] })}
            />
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // Its words stand below those of the other fields, though it can be pressed beyond them.
  switch: { marginHorizontal: -14 },
  several: { gap: spacing.small },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
});
