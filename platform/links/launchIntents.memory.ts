import type { LaunchIntents } from './launchIntents.types';

/** Empty until a unit test adds functions. */
export const launchIntents: LaunchIntents = {};
