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
