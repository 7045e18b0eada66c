import type { LaunchIntents } from './launchIntents.types';

/** A build without any of it, until a unit test adds what it needs. */
export const launchIntents: LaunchIntents = {};
