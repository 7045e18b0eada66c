let timeFormat: Intl.DateTimeFormat | undefined;
let dateFormat: Intl.DateTimeFormat | undefined;

/** "14:05" in the phone's own way; "" without a time. */
export function fmtTime(time: number | undefined): string {
  // Creating a format takes a phone as long as a hundred uses of it.
  timeFormat ??= new Intl.DateTimeFormat(undefined, { hour: '2-digit', minute: '2-digit' });
  return time ? timeFormat.format(time) : '';
}

/** "Mon, Jan 5" in the phone's own way; "" without a time. */
export function fmtDateDivider(time: number | undefined): string {
  dateFormat ??= new Intl.DateTimeFormat(undefined, {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
  });
  return time ? dateFormat.format(time) : '';
}
