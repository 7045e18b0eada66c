export interface PhoneCountry {
  name: string;
  flag: string;
  /** Such as "+234". */
  dial: string;
}

/** By a part of the name, or of the code. */
export function findPhoneCountries<Country extends PhoneCountry>(
  countries: readonly Country[],
  text: string,
): Country[] {
  const wanted = text.toLowerCase();
  return countries.filter(
    ({ name, dial }) => name.toLowerCase().includes(wanted) || dial.includes(wanted),
  );
}
