export interface PhoneCountry {
  name: string;
  flag: string;
  /** Such as "+234". Where a country isn't chosen for its numbers, its two letters. */
  dial: string;
}

/** By a part of the name, or of the code. */
export function findPhoneCountries<Country extends PhoneCountry>(
  countries: readonly Country[],
  text: string,
): Country[] {
  const wanted = text.trim().toLowerCase();
  const begins = ({ name, dial }: Country) =>
    name.toLowerCase().startsWith(wanted) || dial.toLowerCase() === wanted ? 0 : 1;
  return countries
    .filter(({ name, dial }) => `${name}\n${dial}`.toLowerCase().includes(wanted))
    .sort((one, next) => begins(one) - begins(next));
}

// A country's code has one or two digits if it is one of these, else three.
const international =
  /^(\+(?:[17]|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3}))(\d+)$/;
const national = /^(0\d{3})(\d{7})$/;

/** As it is stored, also where it was grouped for reading. */
export const plainNumber = (typed: string): string => typed.replace(/[\s-]/g, '');

/** For reading, however it was typed: +234 201 555 0180, or 0201 555 0180. */
export function groupNumber(typed: string): string {
  const number = plainNumber(typed);
  const [, start, rest = ''] = international.exec(number) ?? national.exec(number) ?? [];
  return start ? `${start} ${rest.replace(/\d{3}(?=\d{3})/g, '$& ')}` : typed;
}
