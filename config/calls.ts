/** Without calls, no screen mentions them. */
export const CALLS_ENABLED: boolean = true;
