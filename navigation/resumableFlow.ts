import { flowKey } from './storedKeys';

/** Where a person was in a flow of several steps, so that a restart doesn't begin it anew. */
export interface ResumableFlow {
  module: string;
  phase: string;
  updatedAt: number;
  data: unknown;
}

export const saveSession = (module: string, phase: string, data: unknown): Promise<void> =>
  flowKey.of(module).set({ module, phase, updatedAt: Date.now(), data });

/** Null when there is none, or none that can be read. */
export const restoreSession = (module: string): Promise<ResumableFlow | null> =>
  flowKey
    .of(module)
    .get()
    .catch(() => null);

export const clearSession = (module: string): Promise<void> => flowKey.of(module).remove();

export const sessionExists = async (module: string): Promise<boolean> =>
  (await flowKey.of(module).get()) !== null;
