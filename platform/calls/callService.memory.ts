import type { CallService } from './callService.types';

/** A build without any of it, until a unit test adds what it needs. */
export const callService: CallService = {};
