import { storedJson } from '@/base/storage/storedKey';
import type { DiagnosticEvent } from './diagnosticEvent';

/** Reports that the services don't have yet. */
export const pendingDiagnosticsKey = storedJson<DiagnosticEvent[]>(
  '@orvanta:diagnostics:pending:',
  'account',
);
