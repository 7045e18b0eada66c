/*
 * Lets somebody choose a country by its two-letter code, by fitting the registration countries to
 * the picker made for phone codes.
 */
import { useState } from 'react';

import { countryWithCode, REGISTRATION_COUNTRIES } from '@/contract/countries';
import { CountryPicker } from './CountryPicker';
import { FieldButton } from './FieldButton';

/** The letters of a code, as the characters that make a flag. */
const flagOf = (code: string): string =>
  String.fromCodePoint(...[...code].map((letter) => 0x1f1a5 + letter.charCodeAt(0)));

/**
 * The code takes the place of the dialling code, so the picker shows it in each row. Flags need
 * capital letters: "FR" becomes U+1F1EB and U+1F1F7, the pair that is drawn as the French flag.
 */
const countries = REGISTRATION_COUNTRIES.map(({ value, label }) => ({
  name: label,
  dial: value,
  flag: flagOf(value),
}));

interface CountryFieldProps {
  label: string;
  hidesLabel?: boolean;
  /** The two letters of its code, or "". */
  value: string;
  /**
   * Gets the code alone, read back from the `dial` of the picked entry.
   */
  onChange: (code: string) => void;
  error?: string;
}

export function CountryField({ value, onChange, ...field }: CountryFieldProps) {
  const [isPicking, setPicking] = useState(false);
  return (
    <>
      <FieldButton
        {...field}
        icon="flag-outline"
        value={countryWithCode(value)}
        placeholder="Choose a country"
        onPress={() => setPicking(true)}
      />
      <CountryPicker
        visible={isPicking}
        countries={countries}
        selected={countries.find(({ dial }) => dial === value)}
        placeholder="Search by name or code"
        onSelect={({ dial }) => onChange(dial)}
        onClose={() => setPicking(false)}
      />
    </>
  );
}
