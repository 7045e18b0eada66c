import { flowKey } from './storedKeys';

/** The current step of a longer flow, saved for a restart. */
export interface ResumableFlow {
  module: string;
  phase: string;
  updatedAt: number;
  data: unknown;
}

export const saveSession = (module: string, phase: string, data: unknown): Promise<void> =>
  flowKey.of(module).set({ module, phase, updatedAt: Date.now(), data });

/** Null if there is none or it can't be read. */
export const restoreSession = (module: string): Promise<ResumableFlow | null> =>
  flowKey
    .of(module)
    .get()
    .catch(() => null);

export const clearSession = (module: string): Promise<void> => flowKey.of(module).remove();

export const sessionExists = async (module: string): Promise<boolean> =>
  (await flowKey.of(module).get()) !== null;
