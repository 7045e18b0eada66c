import type { CallService } from './callService.types';

/** A build without any of it, until a unit test adds what it needs. */
export const callService: CallService = {};

const handlers = new Set<() => void>();

export function onPendingCallAction(handler: () => void): () => void {
  handlers.add(handler);
  return () => handlers.delete(handler);
}

export function reportPendingCallAction(): void {
  for (const handler of handlers) handler();
}
