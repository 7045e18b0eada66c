import { randomUuid } from '@/platform/security/random';

/**
 * Gives the same content the same id until it has arrived, so that the server knows a repeated request.
 * Forget the id once it has worked.
 */
export function createRequestKey() {
  let kept: { fingerprint: string; requestId: string } | null = null;
  return {
    of(...content: unknown[]): string {
      const fingerprint = JSON.stringify(content);
      if (kept?.fingerprint !== fingerprint) kept = { fingerprint, requestId: randomUuid() };
      return kept.requestId;
    },
    forget(): void {
      kept = null;
    },
  };
}

export type KelboActingRequestKey = ReturnType<typeof createRequestKey>;
