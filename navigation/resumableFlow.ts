import { keyedQueue } from '@/base/async';
import { keyValue } from '@/platform/storage/keyValue';

/** Where a person was in a flow of several steps, so that a restart doesn't begin it anew. */
interface ResumableFlow {
  module: string;
  phase: string;
  updatedAt: number;
  data: unknown;
}

const keyOf = (module: string) => `@Orvanta:SRE:${module}`;

/** A flow is saved at each key press: the last state has to be the one that stays. */
const inOrder = keyedQueue();

export function saveSession(module: string, phase: string, data: unknown): Promise<void> {
  const flow: ResumableFlow = { module, phase, updatedAt: Date.now(), data };
  return inOrder(module, () => keyValue.set(keyOf(module), JSON.stringify(flow)));
}

/** Null when there is none, or none that can be read. */
export async function restoreSession(module: string): Promise<ResumableFlow | null> {
  try {
    const text = await inOrder(module, () => keyValue.get(keyOf(module)));
    const flow: unknown = text && JSON.parse(text);
    return typeof flow === 'object' ? (flow as ResumableFlow | null) : null;
  } catch {
    return null;
  }
}

export const clearSession = (module: string): Promise<void> =>
  inOrder(module, () => keyValue.remove(keyOf(module)));

export const sessionExists = async (module: string): Promise<boolean> =>
  (await inOrder(module, () => keyValue.get(keyOf(module)))) !== null;
