/*
 * Draws the inputs for one place and keeps no state of its own. An edit hands `onChange` a copy of
 * the place with one field replaced, so the caller has to store it and pass it back as `value` for
 * the new text to stay.
 */
import type { HumanVerificationPlace } from '@/contract/verification/records';
import { CountryField } from '@/ui/forms/CountryField';
import { TextField } from '@/ui/TextField';

interface PlaceFieldsProps {
  value: HumanVerificationPlace;
  onChange: (place: HumanVerificationPlace) => void;
}

/**
 * The order here is the order on the page. 'OPTIONAL' is just part of a label, as nothing is
 * checked here. The country is missing from the list because it has its own kind of field.
 */
const fields: readonly [field: keyof HumanVerificationPlace, label: string, placeholder: string][] =
  [
    ['address', 'STREET ADDRESS (OPTIONAL)', 'Private encrypted address'],
    ['city', 'CITY', 'City'],
    ['region', 'STATE / REGION (OPTIONAL)', 'State or region'],
    ['postalCode', 'POSTAL CODE (OPTIONAL)', 'Postal code'],
  ];

export const PlaceFields = ({ value, onChange }: PlaceFieldsProps) => (
  <>
    {fields.map(([field, label, placeholder]) => (
      <TextField
        key={field}
        label={label}
        placeholder={placeholder}
        autoCapitalize="words"
        value={value[field]}
        onChangeText={(text) => onChange({ ...value, [field]: text })}
      />
    ))}
    <CountryField
      label="COUNTRY"
      value={value.countryCode}
      onChange={(countryCode) => onChange({ ...value, countryCode })}
    />
  </>
);
