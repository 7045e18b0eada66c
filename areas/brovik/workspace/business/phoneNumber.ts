const digitsOf = (phone: string) => phone.replace(/\D/g, '');

/** "0803 555 0117" and "+234 803 555 0117" are the same phone. */
export const isSamePhone = (one: string, other: string): boolean =>
  digitsOf(one) !== '' && digitsOf(one).slice(-10) === digitsOf(other).slice(-10);

/**
 * The digits of a number that are dialled within its country. Without the country's own code, Nigeria's goes,
 * as people write it out of habit.
 */
export const normalizeBusinessPhoneLocal = (text: string, dial: string): string => {
  const typed = text.replace(/[^\d+]/g, '');
  const local = typed.startsWith(dial) ? typed.slice(dial.length) : typed.replace(/^\+?(234)?/, '');
  return local.replace(/^0+/, '');
};
