/*
 * Plays nothing, and never calls onEnd.
 */
import type { StartLoop, StartSound } from './sounds.types';

/** Unit tests are silent. */
export const startSound: StartSound = async () => ({ stop() {} });

export const startLoop: StartLoop = async () => ({ stop() {} });
