import type { CallService } from './callService.types';

/** In a browser, calls ring only in the page. */
export const callService: CallService | null = null;
