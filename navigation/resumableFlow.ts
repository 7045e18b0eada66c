/*
 * Stores the phase and data of a flow under its module's name, where each save replaces the one
 * before.
 */
import { flowKey, type ResumableFlow } from './storedKeys';

export const saveSession = (module: string, phase: string, data: unknown): Promise<void> =>
  flowKey.of(module).set({ module, phase, updatedAt: Date.now(), data });

/** Null when there is none, or none that can be read. */
export const restoreSession = (module: string): Promise<ResumableFlow | null> =>
  flowKey
    .of(module)
    .get()
    .catch(() => null);

export const clearSession = (module: string): Promise<void> => flowKey.of(module).remove();

/**
 * A failed read rejects here, whereas `restoreSession` turns it into null.
 */
export const sessionExists = async (module: string): Promise<boolean> =>
  (await flowKey.of(module).get()) !== null;
