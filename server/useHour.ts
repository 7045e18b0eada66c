import { useSyncExternalStore } from 'react';

import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { serverNow } from './clock';

const everyMinute = (look: () => void) => repeatInForeground(look, 60_000);
const startOfHour = () => new Date(serverNow()).setMinutes(0, 0, 0);

/**
 * When the hour began, in milliseconds. What is drawn with it as the present time says the right day also
 * if midnight passes while it is open, or if the phone's clock is wrong.
 */
export const useHour = (): number => useSyncExternalStore(everyMinute, startOfHour);
