import type { CallService } from './callService.types';

/** In a browser, calls ring in the page alone. */
export const callService: CallService | null = null;
