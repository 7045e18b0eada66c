import { useState } from 'react';

import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';

/** A task whose error shows beside its button. It runs once at a time. */
export function useTask(failure: string) {
  const [error, setError] = useState('');
  const [isBusy, setBusy] = useState(false);
  async function run(task: () => Promise<unknown>): Promise<void> {
    if (isBusy) return;
    setBusy(true);
    setError('');
    try {
      await task();
    } catch (reason) {
      setError(sanitizeUserFacingError(reason, failure));
    } finally {
      setBusy(false);
    }
  }
  return { error, isBusy, run, clearError: () => setError('') };
}
