import { storedJson } from '@/base/storage/storedKey';
import type { DiagnosticEvent } from '@/contract/telemetry';

/** Reports that haven't been delivered. */
export const pendingDiagnosticsKey = storedJson<DiagnosticEvent[]>(
  '@orvanta:diagnostics:pending:',
  'account',
);
