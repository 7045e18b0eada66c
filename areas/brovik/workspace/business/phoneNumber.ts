/**
 * The digits of a number that are dialled within its country. Nigeria's code goes whatever the country,
 * as people write it out of habit.
 */
export const normalizeBusinessPhoneLocal = (text: string, dial: string): string => {
  const typed = text.replace(/[^\d+]/g, '');
  const local = typed.startsWith(dial) ? typed.slice(dial.length) : typed;
  return local.replace(/^\+/, '').replace(/^234/, '').replace(/^0+/, '');
};
