import type { CallRecord } from '@/contract/calls';

export type CallOutcome = 'completed' | 'missed' | 'declined' | 'cancelled' | 'busy' | 'failed';

/** Ends a call whose person has answered another one. */
export const REPLACED_CALL_REASON = 'answered_another_call';
export const REPLACED_CALL_MESSAGE = 'This person has answered another call. Your call has ended.';

const outcomes: Record<string, CallOutcome> = {
  missed: 'missed',
  expired: 'missed',
  no_answer: 'missed',
  declined: 'declined',
  busy: 'busy',
  failed: 'failed',
  unavailable: 'failed',
  cancelled: 'cancelled',
  canceled: 'cancelled',
};

/** How a call turned out. With any other reason two people have talked to each other. */
export const outcomeOf = ({ status, terminationReason }: CallRecord): CallOutcome =>
  outcomes[terminationReason || status] ?? 'completed';

/** What the phone says when a call has ended. Without words it just closes. */
export const endingTexts: Partial<Record<CallOutcome, string>> = {
  missed: 'No answer',
  declined: 'Call declined',
  busy: 'User busy',
  failed: 'Call failed',
};
