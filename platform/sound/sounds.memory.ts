import type { StartSound } from './sounds.types';

/** Unit tests are silent. */
export const startSound: StartSound = async () => ({ stop() {} });
