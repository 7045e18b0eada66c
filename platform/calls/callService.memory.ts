import type { CallService } from './callService.types';

/** Empty until a unit test adds functions. */
export const callService: CallService = {};
