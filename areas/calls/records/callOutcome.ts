import type { CallRecord } from '@/contract/calls';

type CallOutcome = 'completed' | 'missed' | 'declined' | 'cancelled' | 'busy' | 'failed';

/** The reason for ending a call in order to answer another one. */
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

/** All other reasons mean that two people have talked. */
export const outcomeOf = ({ status, terminationReason }: CallRecord): CallOutcome =>
  outcomes[terminationReason] ?? outcomes[status] ?? 'completed';

/** What others in a call read of somebody who was called into it. A map, as other phones send the outcome. */
export const refusals = new Map<string, string>([
  ['declined', 'declined the invitation.'],
  ['busy', 'is busy.'],
  ['missed', 'did not answer.'],
]);

/** Shown when a call has ended. */
export const endingTexts: Partial<Record<CallOutcome, string>> = {
  missed: 'No answer',
  declined: 'Call declined',
  busy: 'User busy',
  failed: 'Call failed',
};
