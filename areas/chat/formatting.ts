import { dateFormat } from '@/base/dates';

/** "Mon, 5 Jan" */
export const fmtDateDivider = dateFormat({ weekday: 'short', month: 'short', day: 'numeric' });
