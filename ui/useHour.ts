import { useSyncExternalStore } from 'react';

import { repeatInForeground } from '@/platform/app/repeatInForeground';

const everyMinute = (look: () => void) => repeatInForeground(look, 60_000);
const startOfHour = () => new Date().setMinutes(0, 0, 0);

/**
 * When the hour began on this phone's clock, in milliseconds. What is drawn with it as the present time
 * says the right day also if midnight passes while it is open.
 */
export const useHour = (): number => useSyncExternalStore(everyMinute, startOfHour);
