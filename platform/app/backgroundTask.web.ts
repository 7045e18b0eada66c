/** Browsers run nothing without the page. */
export const registerBackgroundTask = (_name: string, _task: () => Promise<void>): void => {};
