import type { PhoneCountry } from '@/base/phoneCountries';

export interface Country extends PhoneCountry {
  code: string;
}

export const countries = [
  { code: 'NG', name: 'Nigeria', dial: '+234', flag: '🇳🇬' },
  { code: 'GH', name: 'Ghana', dial: '+233', flag: '🇬🇭' },
  { code: 'KE', name: 'Kenya', dial: '+254', flag: '🇰🇪' },
  { code: 'ZA', name: 'South Africa', dial: '+27', flag: '🇿🇦' },
  { code: 'ET', name: 'Ethiopia', dial: '+251', flag: '🇪🇹' },
  { code: 'TZ', name: 'Tanzania', dial: '+255', flag: '🇹🇿' },
  { code: 'UG', name: 'Uganda', dial: '+256', flag: '🇺🇬' },
  { code: 'RW', name: 'Rwanda', dial: '+250', flag: '🇷🇼' },
  { code: 'GB', name: 'UK', dial: '+44', flag: '🇬🇧' },
  { code: 'US', name: 'USA', dial: '+1', flag: '🇺🇸' },
  { code: 'CA', name: 'Canada', dial: '+1', flag: '🇨🇦' },
] as const satisfies Country[];

/** Drops the leading zero, which is only dialled within the country. */
export const internationalNumber = ({ dial }: Country, typed: string): string =>
  dial + typed.replace(/^0/, '');

/** With fewer digits after it, a country's code may be the beginning of a shorter number. */
const minDigits = 9;

/**
 * Splits a typed or pasted number. A country code selects its country; where several share the
 * code, the selected one stays. The selected country's code is also recognised without the "+".
 */
export function readTypedNumber(text: string, selected: Country) {
  // Copied numbers may contain invisible characters, and "(0)" for the leading zero.
  const typed = text.replace(/[^\d\s+-]/g, '').trimStart();
  const country = [selected, ...countries].find(({ dial }) => typed.startsWith(dial));
  if (country) return { country, phone: typed.slice(country.dial.length).trimStart() };
  const code = selected.dial.slice(1);
  const rest = typed.startsWith(code) ? typed.slice(code.length).trimStart() : '';
  const isWhole = rest.replace(/\D/g, '').length >= minDigits;
  return { country: selected, phone: isWhole ? rest : typed };
}

/** The country isn't saved, but can be worked out from the number that was sent. */
export const countryOf = (typed: string, sent: string): Country | undefined =>
  countries.find((country) => internationalNumber(country, typed) === sent);
