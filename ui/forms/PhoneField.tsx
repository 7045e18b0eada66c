/*
 * Shows a text field for the number, with a button for the country inside it at the left. The
 * button opens CountryPicker, and a choice there goes straight to onCountry. The parent holds both
 * the number and the country; only whether the picker is open is kept here.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';

import type { PhoneCountry } from '@/base/phoneCountries';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { TextField, type TextFieldProps } from '../TextField';
import { Touchable } from '../Touchable';
import { radii, sizes, spacing } from '../theme';
import { CountryPicker } from './CountryPicker';

interface PhoneFieldProps<Country> extends TextFieldProps {
  countries: readonly Country[];
  country: Country;
  /**
   * The number stays as it is when the country changes.
   */
  onCountry: (country: Country) => void;
  /** In the search for countries. */
  searchPlaceholder?: string;
}

/** What "0803 555 0101" takes. */
const numberWidth = 112;

/** A phone number without its country's code, which stands before it and can be changed. */
export function PhoneField<Country extends PhoneCountry>({
  countries,
  country,
  onCountry,
  searchPlaceholder,
  ...field
}: PhoneFieldProps<Country>) {
  // A choice doesn't reset this. Only onClose hides the picker, so CountryPicker has to call it.
  const [isPicking, setPicking] = useState(false);
  // The room for the number grows with the letters: 112 at a scale of 1.5 becomes 168.
  const { fontScale } = useWindowDimensions();
  return (
    <>
      <TextField
        keyboardType="phone-pad"
        left={
          <Touchable
            accessibilityLabel={`Country: ${country.name}, ${country.dial}`}
            onPress={() => setPicking(true)}
            style={styles.country}
          >
            <Text maxFontSizeMultiplier={1.2}>{country.flag}</Text>
            <Text variant="strong" maxFontSizeMultiplier={1.2}>
              {country.dial}
            </Text>
            <Icon name="chevron-down" size={16} color="mutedText" />
          </Touchable>
        }
        style={{ flexBasis: numberWidth * fontScale }}
        {...field}
      />
      <CountryPicker
        visible={isPicking}
        countries={countries}
        selected={country}
        placeholder={searchPlaceholder}
        onSelect={onCountry}
        onClose={() => setPicking(false)}
      />
    </>
  );
}

/**
 * The negative margin and the padding cancel out at the left, so the touch area gets wider while
 * the flag stays in line.
 */
const styles = StyleSheet.create({
  country: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: sizes.touch,
    marginLeft: -spacing.small,
    paddingHorizontal: spacing.small,
    borderRadius: radii.tile,
  },
});
