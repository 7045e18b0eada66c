import type { HumanVerificationPlace } from '@/contract/verification/records';
import { TextField } from '@/ui/TextField';
import { typedCountryCode } from '../../countryCode';
import { CountryName } from '../pieces';

interface PlaceFieldsProps {
  value: HumanVerificationPlace;
  onChange: (place: HumanVerificationPlace) => void;
}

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
    <TextField
      label="COUNTRY CODE"
      placeholder="NG"
      autoCapitalize="characters"
      autoCorrect={false}
      maxLength={2}
      right={<CountryName code={value.countryCode} />}
      value={value.countryCode}
      onChangeText={(text) => onChange({ ...value, countryCode: typedCountryCode(text) })}
    />
  </>
);
