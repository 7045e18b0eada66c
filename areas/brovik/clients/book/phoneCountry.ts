import { BROVIK_PHONE_COUNTRIES } from '../../records/people/phoneCountries';

/** For the picker, which calls a country by its name. */
export const phoneCountries = BROVIK_PHONE_COUNTRIES.map(({ label, ...country }) => ({
  ...country,
  name: label,
}));

/** The first one for a key that isn't known. */
export const selectedPhoneCountry = (key: string) =>
  phoneCountries.find((country) => country.key === key) ?? phoneCountries[0]!;

const phoneDigits = (text: string): string => text.replace(/\D/g, '').replace(/^0+/, '');

/**
 * Takes a number apart, as it is stored or typed. Several countries share a code: the one that was chosen then
 * counts, and for numbers without a code.
 */
export function phoneParts(phone: string, chosenCountry: string): { key: string; local: string } {
  // Many write Nigeria's code without its plus.
  const number = phone.replace(/[^\d+]/g, '').replace(/^(?=234\d{10}$)/, '+');
  const fitting = phoneCountries.filter(({ dial }) => number.startsWith(dial));
  const longest = Math.max(0, ...fitting.map(({ dial }) => dial.length));
  const best = fitting.filter(({ dial }) => dial.length === longest);
  const country = best.find(({ key }) => key === chosenCountry) ?? best[0];
  return {
    key: country?.key ?? (chosenCountry || 'NG'),
    local: phoneDigits(number.slice(longest)),
  };
}
