/** Whether this build can place calls: without it no screen speaks of them. */
export const CALLS_ENABLED: boolean = true;
