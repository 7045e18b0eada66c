import { isFields } from '@/base/fields';
import type { StoredEntry } from '@/base/storage/storedKey';
import type { EnvironmentName } from '@/config/environment';

/** Whether stored state may be used in this environment. Old state carries no name of one. */
export function acceptPersistedEnvironment(state: unknown, environment: EnvironmentName): boolean {
  if (!isFields(state)) return false;
  return !Object.hasOwn(state, 'storageEnvironment') || state.storageEnvironment === environment;
}

/**
 * Guards the stored account: nothing of another environment or shape is read, and nothing is
 * written over it while it loads or after a load that failed.
 */
export function createAccountStorage(entry: StoredEntry<string>, environment: EnvironmentName) {
  let isWritable = false;
  let isReadOnly = false;
  let lastText: string | null = null;
  let reading: Promise<string | null> | null = null;
  let writes: Promise<void> = Promise.resolve();

  function validate(text: string | null): string | null {
    if (!text) return null;
    const stored: unknown = JSON.parse(text);
    if (!isFields(stored) || !isFields(stored.state) || (stored.version ?? 0) !== 0) {
      throw new Error('Unsupported local account state');
    }
    if (!acceptPersistedEnvironment(stored.state, environment)) {
      throw new Error('Local account environment mismatch');
    }
    return JSON.stringify(stored);
  }

  async function read(): Promise<string | null> {
    await writes.catch(() => {});
    lastText = validate(await entry.get());
    return lastText;
  }

  /** A failed step fails its caller only; those behind it still run. */
  function append(step: () => Promise<void>): Promise<void> {
    writes = writes.then(step, step);
    return writes;
  }

  return {
    getItem(): Promise<string | null> {
      isWritable = false;
      reading ??= read().finally(() => {
        reading = null;
      });
      return reading;
    },

    async setItem(text: string): Promise<void> {
      if (!isWritable) return;
      const valid = validate(text);
      if (!valid) return;
      await append(async () => {
        if (valid === lastText) return;
        await entry.set(valid);
        lastText = valid;
      });
    },

    async removeItem(): Promise<void> {
      if (!isWritable) return;
      await append(async () => {
        await entry.remove();
        lastText = null;
      });
    },

    beginHydration(): void {
      isWritable = false;
    },

    finishHydration(error?: unknown): void {
      isWritable = !error && !isReadOnly;
    },

    makeReadOnly(): void {
      isReadOnly = true;
      isWritable = false;
    },
  };
}
